#pragma once
#include "engine/drawing/Drawing.h"
#include "play/InputDriver.h"
#include "play/Village.h"

// A player's fingers on the living island.
class TouchFixture : public Village, protected InputDriver {
 protected:
  static void SetScreenSize(int width, int height) {  // before the game starts, since that chooses the layout
    Drawing::SetSize(width, height);
    Input::SetScreen(width, height);
  }
  void SetUp() override {
    SetScreenSize(1280, 720);
    ASSERT_TRUE(Start());
    Pass(8);
  }

  void LookAt(Vector3 place) {
    Eye().SetFocusOnLocation(true, place, true);
    Pass(6);
  }
};
