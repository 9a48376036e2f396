#pragma once
#include <array>

#include "core/framework/input/InputUtils.h"

// The touch state that the whole interface shares, updated once a frame before any layer reads it.
class MenuControllers {
 public:
  static constexpr int c_MaxTouchCount = 4;

  static void UpdateInput() { InputUtils::PollTouchData(m_TouchData); }
  static const TouchData& GetTouchData(int index) { return m_TouchData[size_t(index)]; }  // 0 to 3
  static void ResetTouchData() { m_TouchData.fill({}); }

  static bool IsMenuInputBlocked() { return m_InputBlocked; }  // buttons ignore touches
  static void BlockMenuInput(bool block) { m_InputBlocked = block; }

 private:
  static inline std::array<TouchData, c_MaxTouchCount> m_TouchData;
  static inline bool m_InputBlocked = false;
};
