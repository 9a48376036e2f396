#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

// A finger on the screen, with its position in pixels from the bottom left. A new touch gets the lowest free finger
// number. A touch has exactly one phase in each frame, so a press, a movement and a release that arrive together are
// spread over three frames.
struct FingerTouch {
  enum Phase { eBegan, eMoved, eStationary, eEnded, eCancelled };
  int finger = 0;
  Phase phase = eBegan;
  Vector2 position{0};
  Vector2 flick{0};  // the speed with which it lifts, in pixels per second; 0 in other phases and after a rest
};

// The touches, mouse buttons and keys in this frame. The left mouse button also acts as a finger. While Ctrl is held, a
// second finger moves opposite the mouse, mirrored through the centre of the screen. The press of a mouse button
// cancels the touches of all real fingers.
class Input {
 public:
  static const std::vector<FingerTouch>& GetTouches();
  // Drop all touches without reporting a lift, because the lift may go to another window. CancelTouches takes effect in
  // order, so that a finger that lifted before is still reported. ClearTouches also drops the events that have not
  // taken effect yet.
  static void CancelTouches();
  static void ClearTouches();

  static Vector2 GetMousePosition();  // clamped to the window; its centre before the first move
  static float GetWheel();            // notches this frame, away from the user is positive
  static bool IsMouseDown(int button);
  static bool WasMousePressed(int button);  // went down this frame

  // Keys by name: "a", "0", "F1", "Escape" (also the phone's back key), "Space", "Return", "-", "=" ...
  static bool IsKeyHeld(std::string_view key);
  static bool WasKeyPressed(std::string_view key);  // went down this frame
  static bool WasKeyReleased(std::string_view key);

  // The text that the player is typing. While the entry is open, it receives all key presses, and Escape and Return
  // close it.
  struct TextEntry {
    std::string text;
    bool isOpen = false, isConfirmed = false;
  };
  static void OpenTextEntry(std::string text);
  static const TextEntry& GetTextEntry();
  static void SetTextEntry(std::string text);
  static void CloseTextEntry();

  // Events from the window, an input script or a test. They take effect in order, from the next BeginFrame.
  static void SetScreen(int width, int height);
  static void Touch(int64_t device, FingerTouch::Phase phase, Vector2 position);
  static void MoveMouse(Vector2 position);
  static void PressMouse(int button, bool down);
  static void TurnWheel(float notches);
  static void PressKey(std::string_view key, bool down);  // a press of a key that is already down is a key repeat
  static void TypeText(std::string_view text);
  // `framesLeft` is how many frames, with this one, follow each other before new events can arrive. On a slow computer,
  // the movements of a drag are spread over them.
  static void BeginFrame(int framesLeft = 1);
};
