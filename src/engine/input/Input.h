#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

// The touches, mouse and keys of this frame.
//
// A new touch gets the lowest free finger id. Every touch has exactly one phase in a frame; a press
// and release within one frame are spread over two. The left mouse button is finger 0; holding Ctrl puts a second,
// mirrored finger opposite the middle of the screen. Pixels start at the bottom left.
struct FingerTouch {
  enum Phase { eBegan, eMoved, eStationary, eEnded, eCancelled };
  int finger = 0;
  Phase phase = eBegan;
  Vector2 position{0};
};

class Input {
 public:
  static const std::vector<FingerTouch>& GetTouches();
  static void ClearTouches();  // drops all touches without reporting their end, after a pause

  static Vector2 GetMousePosition();  // clamped to the window; its centre before the first move
  static float GetWheel();            // notches this frame, away from the user is positive
  static bool IsMouseDown(int button);

  // Keys by name: "a", "0", "F1", "Escape" (also the phone's back key), "Space", "Return", "-", "=" ...
  static bool IsKeyHeld(std::string_view key);
  static bool WasKeyPressed(std::string_view key);  // went down this frame
  static bool WasKeyReleased(std::string_view key);

  // Typed text, as from the on-screen keyboard. While it is open, Escape and Return close it and are seen by nobody
  // else.
  struct TextEntry {
    std::string text;
    bool isOpen = false, isConfirmed = false;
  };
  static void OpenTextEntry(std::string text);
  static const TextEntry& GetTextEntry();
  static void SetTextEntry(std::string text);
  static void CloseTextEntry();

  // Event input from the window, a script or a test. Events take effect in order, from the next BeginFrame.
  static void SetScreen(int width, int height);
  static void Touch(int64_t device, FingerTouch::Phase phase, Vector2 position);
  static void MoveMouse(Vector2 position);
  static void PressMouse(int button, bool down);
  static void TurnWheel(float notches);
  static void PressKey(std::string_view key, bool down);  // repeated presses are the keyboard's own repeats
  static void TypeText(std::string_view text);
  static void BeginFrame();
};
