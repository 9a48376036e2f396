#pragma once
#include <cstdint>

#include "engine/base/Maths.h"

// An RGBA8 colour, as stored in textures and vertex buffers.
struct ColourBytes {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  ColourBytes() = default;
  ColourBytes(const Colour& c) : r(ToByte(c.r)), g(ToByte(c.g)), b(ToByte(c.b)), a(ToByte(c.a)) {}
  Colour ToColour() const { return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255}; }
  bool operator==(const ColourBytes&) const = default;

  // The nearest byte for a fraction, which is clamped to 0..1. NaN gives 0.
  static uint8_t ToByte(float x) { return uint8_t(x > 0 ? (x < 1 ? x : 1) * 255 + .5f : 0); }
};
