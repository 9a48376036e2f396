#pragma once
#include "Kiv/SVG/animation/AnimState.h"

// Interpolates linearly between two poses. Rotation follows the raw angles rather than the shortest arc, and the tint
// is left unchanged.
struct SVGAnimationFrameInterpolatorProvider {
  static void Interpolate(const SVGAnimationFrame& from, const SVGAnimationFrame& to, float weight, AnimState& state) {
    const auto between = [weight](const auto& a, const auto& b) { return a + (b - a) * weight; };
    SVGAnimationFrame pose = state.Output() ? *state.Output() : SVGAnimationFrame();
    pose.m_Position = between(from.m_Position, to.m_Position);
    pose.m_Anchor = between(from.m_Anchor, to.m_Anchor);
    pose.m_Scale = between(from.m_Scale, to.m_Scale);
    pose.m_Rotation = between(from.m_Rotation, to.m_Rotation);
    pose.SetOpacity(between(from.m_Colour.a, to.m_Colour.a));
    state.Output(pose);
  }
};

// Only poses are animated, so there is no other provider.
using InterpolatorProvider = SVGAnimationFrameInterpolatorProvider;
using Interpolator = InterpolatorProvider;
