#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/base/UninitialisedAllocator.h"

// A top-down texture of the terrain, sampled by every shader that touches the ground. Each texel holds four bytes, read
// as 0..1: depth into a path, openness to the sky, distance inland and depth into a stream. Buildings paint into it.
class GroundMap {
 public:
  enum Channel { ePath, eSkyVisibility, eShore, eStream, eChannels };

  // It covers kOrigin up to kOrigin + kSize in x and in z; the first texel is the one at the lowest x and z.
  static constexpr int kTexels = 1024;  // texels per side
  static constexpr float kOrigin = -76, kSize = 152, kUnit = kSize / kTexels;

  float At(Channel channel, float x, float z) const;
  float GetShore(float x, float z) const;  // the distance inland in units, from -16 to 1
  static uint8_t EncodeShore(float inland);

  // Darkens the ground around a footprint with half extents `half`, fading out over `soft` units.
  void Shade(Vector2 middle, Vector2 half, float amount, float soft);
  // Paints bare earth, like the trodden ground around a house.
  void PaintBareEarth(Vector2 middle, Vector2 half, float soft);

  std::vector<uint8_t, UninitialisedAllocator<uint8_t>> m_texels;  // rows of texels, four bytes each, by z
};
