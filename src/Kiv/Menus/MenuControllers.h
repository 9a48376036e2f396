#pragma once
#include <array>

#include "core/framework/input/InputUtils.h"

// The touch state that the whole interface shares, updated once a frame before any layer reads it.
class MenuControllers {
 public:
  static constexpr int c_MaxTouchCount = 4;

  static void UpdateInput() {
    InputUtils::PollTouchData(m_TouchData);
    const TouchData& touch = m_TouchData[0];
    if (touch.touchThisFrame || !(touch.touchDown || touch.releaseThisFrame)) m_IsTouchClaimed = false;
  }
  static const TouchData& GetTouchData(int index) { return m_TouchData[size_t(index)]; }  // 0 to 3
  static void ResetTouchData() { m_TouchData.fill({}); }

  // While this is true, buttons ignore touches.
  static bool IsMenuInputBlocked() { return m_InputBlocked || m_IsTouchClaimed; }
  static void BlockMenuInput(bool block) { m_InputBlocked = block; }

  // Keeps the first touch from pressing buttons until its finger has lifted.
  static void ClaimTouch() { m_IsTouchClaimed = true; }
  static bool IsTouchClaimed() { return m_IsTouchClaimed; }

 private:
  static inline std::array<TouchData, c_MaxTouchCount> m_TouchData;
  static inline bool m_InputBlocked = false, m_IsTouchClaimed = false;
};
