#pragma once
#include <optional>

#include "Kiv/SVG/animation/SVGAnimationFrame.h"

// The playback state of one animator track: its pose, and the two keys that the pose was interpolated between.
class AnimState {
 public:
  const SVGAnimationFrame* Output() const { return m_Result ? &*m_Result : nullptr; }  // null until it is evaluated
  void Output(const SVGAnimationFrame& result) { m_Result = result; }

  int GetCurrentKeyFrame() const { return m_CurrentKeyFrame; }
  int GetNextKeyFrame() const { return m_NextKeyFrame; }
  int GetLastKeyFrame() const { return m_CurrentKeyFrame; }  // the key before the current time
  // The blend factor between the two keys, from 0 to 1.
  float GetCurrentTimeDelta() const { return m_CurrentTimeDelta; }

 private:
  friend class Animator;
  std::optional<SVGAnimationFrame> m_Result;
  int m_CurrentKeyFrame = 0, m_NextKeyFrame = 0;
  float m_CurrentTimeDelta = 0;
};
