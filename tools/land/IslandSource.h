#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// The contents of an island's source file. The head of content/land/Island.land explains the format.

// A flat rectangle for buildings. Its edges are whole numbers, because they lie on the building grid.
struct Ground {
  std::string name;
  float left, right, low, high, height;
  float Distance(float x, float z) const;  // 0 inside
};

// A circle that is added to a shape, or cut from it.
struct Circle {
  Vector2 middle;
  float radius;
  bool cuts;
  float Inside(Vector2 position) const { return radius - distance(position, middle); }
};

// Replaces a part of a tier's cliff by a slope of this width that people can walk up.
struct Ramp {
  Vector2 middle;
  float radius, width;
};

// Raised land with a cliff around it. The first tier is the whole island above the beach; it takes its height from the
// nearest building grounds.
struct Tier {
  std::string name;
  float height = 0;
  float minBeach = 5, maxBeach = 5;  // width of the beach; only for the first tier
  float rough = 1;                   // irregularity of the edge, units
  std::vector<Circle> circles;
  std::vector<Ramp> ramps;
  std::vector<size_t> holds;  // the grounds on this tier, by index
  bool isBank = false;        // a low cliff with a single band of rock
};

// A path or a river.
struct Route {
  float width;
  std::vector<Vector2> points;
};

struct Pond {
  Vector2 middle;
  float radius;
};

// An area that is under the fog of war until the player reaches a level.
struct ClosedLand {
  std::string name;
  int level;
  std::vector<Vector2> outline;
};

struct IslandSource {
  static constexpr size_t kMaxTiers = 6;

  uint32_t seed = 1;
  float coastRough = 1;
  std::vector<Vector2> coast;
  std::vector<Circle> coves;
  std::vector<Ground> grounds;
  std::vector<Tier> tiers;
  std::vector<Route> paths, rivers;
  std::vector<Pond> ponds;
  std::vector<ClosedLand> closed;

  // Throws SourceError.
  static IslandSource Read(const std::string& path);
};
