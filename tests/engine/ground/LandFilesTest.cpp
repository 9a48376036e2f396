/*
 * Writes a tiny land file and a tiny navigation file, then reads them back cut short or with
 * changed bytes. The two formats are held to different rules: the navigation file must refuse
 * every changed byte, whereas the land file may accept one as long as all indices it returns stay
 * within their arrays. The last test asks for paths after loading a file that does not exist.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "engine/ground/LandFile.h"
#include "engine/navigation/NavMeshFile.h"
#include "engine/navigation/Navigation.h"

namespace {

std::string smallLand() {
  LandFile land;
  land.vertices.resize(4);
  land.indices = {0, 1, 2, 2, 1, 3};
  land.buildable = {1, 0};
  land.landPatches.resize(1);
  // The part covers the indices 3 to 5, which form the second triangle.
  land.landPatches[0].parts[LandFile::eCliff] = {3, 3};
  land.map.m_texels.resize(size_t(GroundMap::kTexels) * GroundMap::kTexels * GroundMap::eChannels);
  land.lockedAreas.push_back({"Bay", 4, {{0, 0}, {0, 1}, {1, 0}}, 3, {0, 1, 2}, {}});
  land.models = {"oak_0"};
  land.scenery.resize(2);
  return land.Write();
}

std::string smallWalk() {
  NavMeshFile walk;
  walk.columns = walk.rows = 1;
  walk.layers = {std::string(300, 'a')};
  walk.tiles = std::string(64, 'b');
  // The one tile takes up all 64 bytes of the tile data.
  walk.tileSizes = {64};
  return walk.Write();
}

}  // namespace

TEST(LandFilesTest, DamagedFilesAreRejectedOrHaveValidIndices) {
  const std::string land = smallLand(), walk = smallWalk();
  LandFile readLand;
  NavMeshFile readWalk;
  ASSERT_TRUE(readLand.Read(land));
  EXPECT_EQ(readLand.FindLockedArea("Bay")->level, 4);
  EXPECT_EQ(readLand.FindLockedArea("Hill"), nullptr);
  ASSERT_TRUE(readWalk.Read(walk));
  EXPECT_FALSE(readLand.Read(walk) || readWalk.Read(land)) << "each format rejects the other";

  for (size_t size = 0; size < walk.size(); size++) EXPECT_FALSE(readWalk.Read(walk.substr(0, size)));
  // Only every 61st length is tried, unlike above, as the ground map makes this file much larger.
  for (size_t size = 0; size < land.size(); size += 61) EXPECT_FALSE(readLand.Read(land.substr(0, size)));
  for (size_t i = 0; i < walk.size(); i++) {
    std::string damaged = walk;
    damaged[i] = char(damaged[i] ^ 0x55);
    EXPECT_FALSE(readWalk.Read(damaged)) << i;
  }
  // Limited to the first 300 bytes for the same reason.
  for (size_t i = 0; i < std::min<size_t>(land.size(), 300); i++) {
    std::string damaged = land;
    damaged[i] = char(damaged[i] ^ 0x55);
    if (!readLand.Read(damaged)) continue;  // if it is readable, its indices must be valid
    for (uint32_t index : readLand.indices) ASSERT_LT(index, readLand.vertices.size());
    for (const LandFile::SceneryItem& item : readLand.scenery) ASSERT_LT(item.model, readLand.models.size());
    for (const LandFile::Patch& patch : readLand.landPatches)
      for (const LandFile::Range& part : patch.parts)
        ASSERT_LE(size_t(part.first) + part.count, readLand.indices.size());
  }
}

TEST(LandFilesTest, WithoutANavMeshNoPathIsFound) {
  Vector3 nearest;
  std::vector<Vector3> path;
  EXPECT_FALSE(NavMesh::Load("Land/None.walk"));
  EXPECT_FALSE(NavMesh::FindNearest(Vector3(0), 100, NavMesh::kAnywhere, nearest));
  EXPECT_FALSE(NavMesh::FindPath(Vector3(0), Vector3(1), path));
  // Updating without a loaded mesh must simply return.
  NavMesh::Update();
}
