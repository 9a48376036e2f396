#pragma once
#include <array>

#include "core/framework/input/InputUtils.h"
#include "engine/base/Clock.h"

// The touch state that the whole interface shares, updated once a frame before any layer reads it.
class MenuControllers {
 public:
  static constexpr int c_MaxTouchCount = 4;

  static void UpdateInput() {
    InputUtils::PollTouchData(m_TouchData);
    const TouchData& touch = m_TouchData[0];
    if (touch.touchThisFrame || !(touch.touchDown || touch.releaseThisFrame)) m_IsTouchClaimed = false;
    if (touch.touchThisFrame) m_IsSecondClick = IsNearLastPress();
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
    m_PressFrame = Clock::GetFrame();
    m_PressPosition = Vector2(m_TouchData[0].position);
    m_HasScreenChanged = false;
  }
  static void ForgetPress() {
    m_PressFrame = kNever;
    m_IsSecondClick = false;  // the next touch may already have begun
  }
  static void RecordScreenChange() { m_HasScreenChanged = true; }  // a page or a popup appears or goes
  // Whether the last press was made by a second click. Buttons are answered one frame after the press, when the next
  // touch may already have begun, above all on a slow computer.
  static bool WasPressedAgain() { return m_WasPressedAgain; }
  // Whether the first finger's touch, or its last one, came soon after a press at the same position.
  static bool IsSecondClick() { return m_IsSecondClick; }
  // The same, if the screen has changed since that press.
  static bool IsStrayClick() { return m_IsSecondClick && m_HasScreenChanged; }

 private:
  static constexpr int64_t kNever = -1;
  // Measures in steps of the game, because a slow computer handles the second click late.
  static bool IsNearLastPress() {
    constexpr float kMaxPause = .4f, kMaxDistance = 10;  // seconds, pixels
    return m_PressFrame != kNever && float(Clock::GetFrame() - m_PressFrame) * Clock::kStep <= kMaxPause &&
           distance(Vector2(m_TouchData[0].position), m_PressPosition) <= kMaxDistance;
  }

  static inline std::array<TouchData, c_MaxTouchCount> m_TouchData;
  static inline bool m_InputBlocked = false, m_IsTouchClaimed = false;
  static inline bool m_IsSecondClick = false, m_WasPressedAgain = false;
  static inline int64_t m_PressFrame = kNever;    // of the last press
  static inline bool m_HasScreenChanged = false;  // since then
  static inline Vector2 m_PressPosition{0};
};
