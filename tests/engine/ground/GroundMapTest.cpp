#include <gtest/gtest.h>

#include "engine/ground/GroundMap.h"

// The sea draws lines of foam along this distance, and they get teeth if its steps are too wide.
TEST(GroundMapTest, StoresTheDistanceToTheShoreFinelyWhereTheFoamIs) {
  GroundMap map;
  map.m_texels.resize(size_t(GroundMap::kTexels) * GroundMap::kTexels * GroundMap::eChannels);
  for (float inland = -16; inland < 1; inland += .01f) {
    map.m_texels[GroundMap::eShore] = GroundMap::EncodeShore(inland);
    EXPECT_NEAR(map.GetShore(GroundMap::kOrigin, GroundMap::kOrigin), inland, inland > -4 ? .02f : .15f);
  }
}
