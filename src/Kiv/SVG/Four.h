#pragma once
#include <cstring>

#include "engine/base/Maths.h"

// Four floats that the processor computes at once: for the corners of letters, of which there are thousands.
using Four = float __attribute__((vector_size(16)));

inline Four toFour(Vector2 a, Vector2 b) { return Four{a.x, a.y, b.x, b.y}; }
// From and to four floats that lie side by side.
inline Four loadFour(const void* from) {
  Four four;
  std::memcpy(&four, from, sizeof four);
  return four;
}
inline void storeFour(void* to, Four four) { std::memcpy(to, &four, sizeof four); }

inline Four lowest(Four a, Four b) { return a < b ? a : b; }
inline Four highest(Four a, Four b) { return a > b ? a : b; }
// Any two of each: the numbers from 0 count through `a`, those from 4 through `b`.
template <int A, int B, int C, int D>
Four pick(Four a, Four b) {
  return __builtin_shufflevector(a, b, A, B, C, D);
}
