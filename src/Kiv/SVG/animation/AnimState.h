#pragma once
#include <optional>

#include "Kiv/SVG/animation/SVGAnimationFrame.h"

// Where one track of an animator stands: its pose, and the two keys between which that was found.
class AnimState {
 public:
  const SVGAnimationFrame* Output() const { return m_Result ? &*m_Result : nullptr; }  // null until it is evaluated
  void Output(const SVGAnimationFrame& result) { m_Result = result; }

  int GetCurrentKeyFrame() const { return m_CurrentKeyFrame; }
  int GetNextKeyFrame() const { return m_NextKeyFrame; }
  int GetLastKeyFrame() const { return m_CurrentKeyFrame; }         // that was passed
  float GetCurrentTimeDelta() const { return m_CurrentTimeDelta; }  // of the way between the two, from 0 to 1

 private:
  friend class Animator;
  std::optional<SVGAnimationFrame> m_Result;
  int m_CurrentKeyFrame = 0, m_NextKeyFrame = 0;
  float m_CurrentTimeDelta = 0;
};
