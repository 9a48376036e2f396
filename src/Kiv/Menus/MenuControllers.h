#pragma once
#include <array>
#include <optional>

#include "core/framework/input/InputUtils.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"

// The touch state that the whole interface shares, updated once a frame before any layer reads it.
class MenuControllers {
 public:
  static constexpr int c_MaxTouchCount = 4;

  static void UpdateInput() {
    InputUtils::PollTouchData(m_TouchData);
    const TouchData& touch = m_TouchData[0];
    if (touch.touchThisFrame || !(touch.touchDown || touch.releaseThisFrame)) m_IsTouchClaimed = false;
    if (touch.touchThisFrame) {
      m_IsSecondClick = IsTouchNear(m_LastPress, .4f, 10);
      // Relative to the window's height, like the distances between buttons: 40 pixels at 1280x720.
      const float maxPixels = float(Drawing::GetHeight()) / 18;
      m_IsRepeatedClick =
          IsTouchNear(m_LastTouch, .8f, maxPixels) && (m_IsRepeatedClick || m_HasScreenChangedSinceTouch);
      m_HasScreenChangedSinceTouch = false;
    }
    if (touch.touchDown || touch.releaseThisFrame) m_LastTouch = GetCurrentClick();
  }
  static const TouchData& GetTouchData(int index) { return m_TouchData[size_t(index)]; }  // 0 to 3
  static void ResetTouchData() { m_TouchData.fill({}); }

  // While this is true, buttons ignore touches.
  static bool IsMenuInputBlocked() { return m_InputBlocked || m_IsTouchClaimed; }
  static void BlockMenuInput(bool block) { m_InputBlocked = block; }

  // Keeps the first touch from pressing buttons until its finger has lifted.
  static void ClaimTouch() { m_IsTouchClaimed = true; }
  static bool IsTouchClaimed() { return m_IsTouchClaimed; }

  // ---- double clicks ----
  // Desktop players double-click by habit. The second click must not pay again, and must not hit what the first one has
  // brought up or uncovered.
  static void RecordPress() {  // of a button, or of a bubble over the island
    m_WasPressedAgain = m_IsSecondClick;
    // Ignores a second click on the same screen, so that a third one may pay again.
    if (m_IsSecondClick && !m_HasScreenChanged) return;
    m_LastPress = GetCurrentClick();
    m_HasScreenChanged = false;
  }
  static void ForgetPress() {
    m_LastPress.reset();
    m_IsSecondClick = false;  // the next touch may already have begun
  }
  static void RecordScreenChange() {  // a page or a popup appears or goes
    m_HasScreenChanged = m_HasScreenChangedSinceTouch = true;
  }
  // Whether the last press was made by a second click. Buttons are answered one frame after the press, when the next
  // touch may already have begun, above all on a slow computer.
  static bool WasPressedAgain() { return m_WasPressedAgain; }
  // Whether the first finger's touch, or its last one, came soon after a press at the same position.
  static bool IsSecondClick() { return m_IsSecondClick; }
  // The same, if the screen has changed since that press.
  static bool IsStrayClick() { return m_IsSecondClick && m_HasScreenChanged; }

  // ---- repeated clicks ----
  // Players who buy several things in a row keep clicking at one position, more slowly and less exactly than in a
  // double click. If a question appears there, their next click must not answer it before they can have read it.
  // Whether the first finger's touch, or its last one, belongs to a series of such clicks that began before the screen
  // changed. A pause, or a click at another position, ends the series.
  static bool IsRepeatedClick() { return m_IsRepeatedClick; }

 private:
  struct Click {
    int64_t frame;
    Vector2 position;
  };
  static Click GetCurrentClick() { return {Clock::GetFrame(), Vector2(m_TouchData[0].position)}; }
  // Measures in steps of the game, because a slow computer handles the second click late.
  static bool IsTouchNear(const std::optional<Click>& click, float maxSeconds, float maxPixels) {
    return click && float(Clock::GetFrame() - click->frame) * Clock::kStep <= maxSeconds &&
           distance(Vector2(m_TouchData[0].position), click->position) <= maxPixels;
  }

  static inline std::array<TouchData, c_MaxTouchCount> m_TouchData;
  static inline bool m_InputBlocked = false, m_IsTouchClaimed = false;
  static inline std::optional<Click> m_LastPress;  // of a button
  static inline bool m_HasScreenChanged = false;   // since then
  static inline bool m_IsSecondClick = false, m_WasPressedAgain = false;
  static inline std::optional<Click> m_LastTouch;  // of the first finger, wherever it was
  static inline bool m_HasScreenChangedSinceTouch = false, m_IsRepeatedClick = false;
};
