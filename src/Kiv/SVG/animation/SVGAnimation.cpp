/*
 * Closes tracks with a holding key, checks frame rates, and keeps the map from bindings to tracks.
 */
#include "Kiv/SVG/animation/SVGAnimation.h"

#include <algorithm>
#include <cmath>

void AnimNode::Close(float duration) {
  if (m_KeyFrames.empty() || (m_KeyFrames.size() > 1 && Length() == duration)) return;
  AddKey({duration, m_KeyFrames.back().Data});
}

float SVGAnimation::ValidFrameRate(float framesPerSecond) {
  // NaN fails the comparison and infinity the second test.
  return framesPerSecond > 0 && std::isfinite(framesPerSecond) ? framesPerSecond : kDefaultFrameRate;
}

float SVGAnimation::GetLength() const {
  float length = 0;
  for (const AnimNode& node : m_Nodes) length = std::max(length, node.Length());
  return length;
}

void SVGAnimation::SetRemap(int binding, int track) {
  // Setting binding 3 in an empty map leaves 0 to 2 without a track.
  if (size_t(binding) >= m_Remap.size()) m_Remap.resize(size_t(binding) + 1, -1);
  m_Remap[size_t(binding)] = track;
}
