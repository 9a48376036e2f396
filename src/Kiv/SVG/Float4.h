#pragma once
#include <cstring>

#include "engine/base/Maths.h"

// A SIMD vector of four floats, used to transform the thousands of glyph vertices in a frame.
using Float4 = float __attribute__((vector_size(16)));

inline Float4 toFloat4(Vector2 a, Vector2 b) { return Float4{a.x, a.y, b.x, b.y}; }
// Unaligned load and store.
inline Float4 loadFloat4(const void* from) {
  Float4 four;
  std::memcpy(&four, from, sizeof four);
  return four;
}
inline void storeFloat4(void* to, Float4 four) { std::memcpy(to, &four, sizeof four); }

inline Float4 minimum(Float4 a, Float4 b) { return a < b ? a : b; }
inline Float4 maximum(Float4 a, Float4 b) { return a > b ? a : b; }
// A shuffle: indices 0 to 3 select lanes of `a`, and 4 to 7 lanes of `b`.
template <int A, int B, int C, int D>
Float4 shuffle(Float4 a, Float4 b) {
  return __builtin_shufflevector(a, b, A, B, C, D);
}
