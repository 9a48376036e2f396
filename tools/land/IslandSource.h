#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// What the text source of an island says, in the order of its head (content/land/Island.land).

// A flat piece of land that buildings may stand on. Its edges are whole numbers, as the cells of the building grid are.
struct Ground {
  std::string name;
  float left, right, low, high, height;
  float Distance(float x, float z) const;  // 0 inside
};

// Land that is added to a shape, or cut from it.
struct Blob {
  Vector2 middle;
  float radius;
  bool cuts;
  float Inside(Vector2 place) const { return radius - distance(place, middle); }
};

// A stretch of a tier's edge where one can walk up: a slope `width` units long in place of the rock face.
struct Ramp {
  Vector2 middle;
  float radius, width;
};

// Raised land behind a rock face. The first tier is the land as a whole above the beach, as high as the grounds near
// by.
struct Tier {
  std::string name;
  float height = 0;
  float leastBeach = 5, mostBeach = 5;  // the first tier's: width of the beach before it
  float rough = 1;                      // how far the edge wanders
  std::vector<Blob> blobs;
  std::vector<Ramp> ramps;
  std::vector<size_t> holds;  // grounds that lie on this tier
  bool isBank = false;        // so low that its rock is one band, not two
};

// A path or a river.
struct Course {
  float width;
  std::vector<Vector2> points;
};

struct Pond {
  Vector2 middle;
  float radius;
};

// Land under cloud until the player reaches a level.
struct ClosedLand {
  std::string name;
  int level;
  std::vector<Vector2> outline;
};

struct IslandSource {
  static constexpr size_t kMostTiers = 6;

  uint32_t seed = 1;
  float coastRough = 1;
  std::vector<Vector2> coast;
  std::vector<Blob> coves;
  std::vector<Ground> grounds;
  std::vector<Tier> tiers;
  std::vector<Course> paths, rivers;
  std::vector<Pond> ponds;
  std::vector<ClosedLand> closed;

  // Throws SourceError.
  static IslandSource Read(const std::string& path);
};
