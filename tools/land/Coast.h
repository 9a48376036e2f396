#pragma once
#include <vector>

#include "IslandSource.h"
#include "engine/ground/GroundMap.h"

// The waterline, kept as a picture of the distances to it.
class Coast {
 public:
  explicit Coast(const IslandSource& source);
  float Shore(Vector2 place) const;  // units inland, negative at sea

 private:
  static constexpr int kSide = GroundMap::kTexels;
  std::vector<float> m_shore;
};
