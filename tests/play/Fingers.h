#pragma once
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "play/Village.h"
#include "presentation/camera/CameraController.h"

// A player's fingers on the living island.
class Fingers : public Village {
 protected:
  void SetUp() override {
    Drawing::SetSize(1280, 720);
    Input::SetScreen(1280, 720);
    ASSERT_TRUE(Start());
    Pass(8);
  }

  void LookAt(Vector3 place) {
    Eye().SetFocusOnLocation(true, place, true);
    Pass(6);
  }
  static CameraController& Eye() { return *CameraController::GetInstance(); }
  static Vector2 OnScreen(Vector3 place) { return Vector2(Eye().GetCamera()->WorldToScreen(place)); }

  void Touch(FingerTouch::Phase phase, Vector2 at) {
    m_at = at;
    Input::Touch(0, phase, at);
    Step();
  }
  void Tap(Vector2 at) {
    Touch(FingerTouch::eBegan, at);
    Pass(.1);
    Touch(FingerTouch::eEnded, at);
    Pass(.1);
  }

  Vector2 m_at{0};  // where the finger is, or was last
};
