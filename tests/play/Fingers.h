#pragma once
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "play/Village.h"
#include "presentation/camera/CameraController.h"

// A player's fingers on the living island.
class Fingers : public Village {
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
  // Moves a finger that is down, in even steps.
  void Slide(Vector2 to, int frames = 20) {
    const Vector2 from = m_at;
    for (int i = 1; i <= frames; i++) Touch(FingerTouch::eMoved, lerp(from, to, float(i) / float(frames)));
  }
  void Drag(Vector2 from, Vector2 to) {
    Touch(FingerTouch::eBegan, from);
    Slide(to);
    Pass(.1);
    Touch(FingerTouch::eEnded, to);
    Pass(.1);
  }
  void PressKey(std::string_view key) {
    Input::PressKey(key, true);
    Step();
    Input::PressKey(key, false);
    Pass(.1);
  }

  Vector2 m_at{0};  // where the finger is, or was last
};
