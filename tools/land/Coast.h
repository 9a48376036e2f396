#pragma once
#include <vector>

#include "IslandSource.h"
#include "engine/ground/GroundMap.h"

// The shoreline, stored as a signed distance field.
class Coast {
 public:
  explicit Coast(const IslandSource& source);
  float Shore(Vector2 position) const;  // units inland, negative at sea

 private:
  static constexpr int kSide = GroundMap::kTexels;
  std::vector<float> m_shore;
};
