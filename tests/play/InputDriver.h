#pragma once
#include <cmath>
#include <functional>

#include "engine/drawing/cameras/Camera.h"
#include "play/WholeGame.h"
#include "presentation/camera/CameraController.h"

// Touches and key presses for the whole game. Each takes the frames that it would take a player.
class InputDriver {
 public:
  virtual ~InputDriver() = default;

  static CameraController& Eye() { return *CameraController::GetInstance(); }
  static Vector2 OnScreen(Vector3 position) {
    return Vector2(Eye().GetCamera()->WorldToViewport(position)) * Drawing::GetSize();
  }
  // Automatic scrolling stops once the position is nearly there.
  static bool IsCentred(Vector3 position) {
    constexpr float kTolerance = .08f;  // share of the view's width and height
    const Vector3 seen = Eye().GetCamera()->WorldToViewport(position);
    return std::abs(seen.x - .5f) < kTolerance && std::abs(seen.y - .5f) < kTolerance;
  }

  void Touch(FingerTouch::Phase phase, Vector2 at) {
    m_at = at;
    Input::Touch(0, phase, at);
    NextFrame();
  }
  void Tap(Vector2 at) {
    Touch(FingerTouch::eBegan, at);
    Rest(.1);
    Touch(FingerTouch::eEnded, at);
    Rest(.1);
  }
  // Moves a finger that is down, in even steps.
  void Slide(Vector2 to, int frames = 20) {
    const Vector2 from = m_at;
    for (int i = 1; i <= frames; i++) Touch(FingerTouch::eMoved, lerp(from, to, float(i) / float(frames)));
  }
  void Drag(Vector2 from, Vector2 to) {
    Touch(FingerTouch::eBegan, from);
    Slide(to);
    Rest(.1);
    Touch(FingerTouch::eEnded, to);
    Rest(.1);
  }
  // Moves two fingers on opposite sides of a centre. `offsetAt` returns where the first one is, relative to the centre;
  // its argument goes from 0 to 1.
  void MoveTwoFingers(Vector2 centre, int frames, const std::function<Vector2(float progress)>& offsetAt) {
    for (int frame = 0; frame <= frames; frame++) {
      FingerTouch::Phase phase = FingerTouch::eMoved;
      if (frame == 0) phase = FingerTouch::eBegan;
      if (frame == frames) phase = FingerTouch::eEnded;
      const Vector2 offset = offsetAt(float(frame) / float(frames));
      Input::Touch(0, phase, centre + offset);
      Input::Touch(1, phase, centre - offset);
      NextFrame();
    }
  }
  void PressKey(std::string_view key) {
    Input::PressKey(key, true);
    NextFrame();
    Input::PressKey(key, false);
    Rest(.1);
  }

  void Rest(double seconds) {
    for (int steps = int(seconds / double(Clock::kStep) + .5); steps > 0; steps--) NextFrame();
  }

 protected:
  virtual void NextFrame() { WholeGame::Step(); }

  Vector2 m_at{0};  // where the finger is, or was last
};
