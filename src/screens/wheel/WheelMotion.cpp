#include "screens/wheel/WheelMotion.h"

#include <algorithm>
#include <cmath>

#include "screens/wheel/WheelPrizes.h"

static constexpr float kSegmentSpacingDegrees = 360.f / kWheelWedges;
static constexpr float kArrowRotationRange = .2f;  // the share of a wedge during which a peg touches the pointer

static float withinOneTurn(float position) { return position - std::floor(position / kWheelWedges) * kWheelWedges; }

// In wedges a second.
static float speedAt(float distance) { return std::clamp(distance / 2, .5f, 10.f); }

bool WheelMotion::IsFast() const { return speedAt(std::abs(m_CurrentSegment - m_WonSegment)) > 3; }

bool WheelMotion::Advance(float delta) {
  const float target = m_Overshoot ? m_WonSegment : m_WonSegment + .1f;
  const float distance = std::abs(m_CurrentSegment - target);
  const float speed = speedAt(distance);
  const float step = std::min(speed * delta * (m_Overshoot ? 2.f : 1.f), .25f);
  if (distance >= step) {
    m_CurrentSegment += std::copysign(step, target - m_CurrentSegment);
    return false;
  }
  m_CurrentSegment = target;
  m_Overshoot = !m_Overshoot;
  return !m_Overshoot;
}

int WheelMotion::GetPointerWedge() const {
  return int(withinOneTurn(m_CurrentSegment) + .5f - kArrowRotationRange) % kWheelWedges;
}

float WheelMotion::GetWheelDegrees() const { return kSegmentSpacingDegrees * withinOneTurn(m_CurrentSegment) + 45; }

std::optional<float> WheelMotion::GetPointerDeflection() const {
  const float pastPeg = m_CurrentSegment - std::floor(m_CurrentSegment) - .5f;  // pegs stand between the wedges
  if (pastPeg <= 0 || pastPeg >= kArrowRotationRange) return std::nullopt;
  return pastPeg / kArrowRotationRange;
}
