#pragma once
#include <string>
#include <utility>
#include <vector>

#include "Screen.h"

// Turns the few values that a source gives for a movement into keys that the game can play. The game moves in straight
// lines from key to key and writes the full pose of an entity, so the curve and the rest pose are laid down here.
namespace screens {

enum class Ease {
  Out,   // starts fast, lands softly: things that come
  In,    // starts slowly, leaves fast: things that go
  Both,  // slow at both ends: things that swing
  Line,  // even: things that turn for ever
};

// One line of a sequence, such as "Box scale 0 .8 6 1.05 9 1".
struct Movement {
  std::string target, channel;                  // x y scale sx sy turn (degrees) alpha
  std::vector<std::pair<float, float>> points;  // frame and value, frames ascending
  Ease ease = Ease::Out;
};

// True for a channel that a movement may name.
bool isChannel(const std::string& name);

// The value of a movement at a frame; held before its first and after its last point.
float valueAt(const Movement& movement, float frame);

// The track of one entity: all its movements over the rest pose, a key wherever the path bends.
Track makeTrack(const Entity& rest, const std::vector<Movement>& movements, float length);

}  // namespace screens
