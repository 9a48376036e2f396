#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/base/UninitialisedAllocator.h"

// A picture of the land from above that every shader reads which touches the ground. Each texel holds four bytes, told
// as 0..1: how deep it lies in a path, how open it is to the sky, how far inland, how deep in a stream. What is built
// leaves its marks.
class GroundMap {
 public:
  enum Channel { ePath, eOpenSky, eShore, eStream, eChannels };

  // It covers kOrigin up to kOrigin + kSize in x and in z; the first texel is the one at the lowest x and z.
  static constexpr int kTexels = 1024;  // a side
  static constexpr float kOrigin = -76, kSize = 152, kUnit = kSize / kTexels;

  float At(Channel channel, float x, float z) const;
  float GetShore(float x, float z) const;  // units inland; beyond some thirty only that it is far

  // Darkens the ground round a thing whose footprint reaches `half` units from its middle; softly over `soft` units.
  void Shade(Vector2 middle, Vector2 half, float amount, float soft);
  // Wears the ground down to earth, as feet do round a house.
  void Wear(Vector2 middle, Vector2 half, float soft);

  std::vector<uint8_t, UninitialisedAllocator<uint8_t>> m_texels;  // rows of texels, four bytes each, by z
};
