#pragma once
#include <span>

#include "engine/base/Maths.h"

// The state of one finger from frame to frame.
struct TouchData {
  bool touchDown = false;
  Vector3 position{0};  // in pixels from the bottom left, while or when it was last down
  bool touchThisFrame = false;
  bool releaseThisFrame = false;  // never set for a cancelled touch: its finger did not let go of anything
  Vector2 flick{0};               // the speed with which the finger lifts in this frame, in pixels per second
  int fingerId = -1;              // kept after the finger lifts; -1 before the first touch
};

class InputUtils {
 public:
  // Updates the slots with this frame's touches and returns how many are down. Call it once a frame for each set of
  // slots. While the developer menu blocks input, all slots are reset.
  static int PollTouchData(std::span<TouchData> tdata);
};
