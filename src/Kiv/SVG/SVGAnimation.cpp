/*
 * Blends poses, closes tracks and keeps the table that leads from a binding to a track.
 */
#include "Kiv/SVG/SVGAnimation.h"

#include <algorithm>
#include <cmath>

SVGAnimationFrame mix(const SVGAnimationFrame& from, const SVGAnimationFrame& to, float weight) {
  const auto between = [weight](const auto& a, const auto& b) { return a + (b - a) * weight; };
  return {between(from.m_Position, to.m_Position), between(from.m_Anchor, to.m_Anchor),
          between(from.m_Scale, to.m_Scale), between(from.m_Rotation, to.m_Rotation),
          between(from.m_Opacity, to.m_Opacity)};
}

void AnimNode::Close(float duration) {
  // With keys up to 1 s and a duration of 2 s, a copy of the last pose is added at 2 s. An empty
  // track stays empty, as there is no pose to hold.
  if (m_KeyFrames.empty() || (m_KeyFrames.size() > 1 && Length() == duration)) return;
  AddKey(duration, SVGAnimationFrame(m_KeyFrames.back().Data));
}

float SVGAnimation::SoundFrameRate(float framesPerSecond) {
  return framesPerSecond > 0 && std::isfinite(framesPerSecond) ? framesPerSecond : kUsualFrameRate;
}

float SVGAnimation::GetLength() const {
  float length = 0;
  for (const AnimNode& node : m_Nodes) length = std::max(length, node.Length());
  return length;
}

void SVGAnimation::SetRemap(int binding, int track) {
  // Gaps are filled with -1: setting binding 3 on an empty table gives -1, -1, -1, track. The
  // binding must not be negative.
  if (size_t(binding) >= m_Remap.size()) m_Remap.resize(size_t(binding) + 1, -1);
  m_Remap[size_t(binding)] = track;
}
