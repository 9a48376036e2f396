#pragma once
#include "engine/drawing/Drawing.h"
#include "play/InputDriver.h"
#include "play/Village.h"
#include "presentation/camera/LODManager.h"

// The game on the island of a new village, driven by touches at 1280x720.
class TouchFixture : public Village, protected InputDriver {
 protected:
  // Call this before the game starts, because the layout is chosen then. The world is rendered at half the resolution
  // of the screen, as on a slow computer, because code that confuses their pixels works while both are equal.
  static void SetScreenSize(int width, int height) {
    Drawing::SetSize(width, height);
    Input::SetScreen(width, height);
    LODManager::Instance().SetRenderBufferScale(.5f);
  }
  void SetUp() override {
    SetScreenSize(1280, 720);
    ASSERT_TRUE(Start());
    Pass(8);
  }

  void LookAt(Vector3 position) {
    Eye().SetFocusOnLocation(true, position, true);
    Pass(6);
  }
};
