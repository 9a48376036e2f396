/*
 * Casts rays at colliders of objects that are created in the global scenes, which are cleared
 * after each test. The terrain test builds a mesh and aims at its weakest places, the edges and
 * vertices shared by triangles, first from straight above and then at a slant from where a camera
 * could be. The other tests use boxes, whose hits can be worked out by hand, to check that
 * colliders follow their objects at once and that hits are ordered by distance.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "engine/base/Noise.h"
#include "engine/ground/Colliders.h"
#include "engine/objects/Scenes.h"

namespace {

// Hilly terrain of irregular triangles. Like on the island, some vertices have whole coordinates.
struct Hills {
  static constexpr int kSide = 60;
  std::vector<Vector3> corners;
  std::vector<uint32_t> indices;

  Hills() {
    RandomSequence random(3);
    for (int row = 0; row <= kSide; row++)
      for (int column = 0; column <= kSide; column++) {
        // The outermost rows and columns are multiples of 5, so the outline is an exact square and
        // positions up to its border lie on the terrain.
        const bool isFixed = row % 5 == 0 || column % 5 == 0;
        const float x = float(column) + (isFixed ? 0 : random.SignedUnit() * .4f),
                    z = float(row) + (isFixed ? 0 : random.SignedUnit() * .4f);
        corners.emplace_back(x, 3 + 2 * std::sin(x * .4f) * std::cos(z * .3f), z);
      }
    for (uint32_t row = 0; row < kSide; row++)
      for (uint32_t column = 0; column < kSide; column++) {
        // The corners of one square, with c and d in the next row. With 61 vertices in a row, row
        // 1 and column 0 give 61, 62, 122 and 123.
        const uint32_t a = row * (kSide + 1) + column, b = a + 1, c = a + kSide + 1, d = c + 1;
        indices.insert(indices.end(), {a, c, b, b, c, d});
      }
  }
  // Vertices, points on edges and a grid of half units, where rays could slip between triangles.
  std::vector<Vector2> CriticalPositions() const {
    RandomSequence random(4);
    std::vector<Vector2> positions;
    for (size_t i = 0; i < indices.size(); i++) {
      // The second index is the next corner of the same triangle: 3 is followed by 4, and 5 by 3
      // again.
      const Vector3 from = corners[indices[i]], to = corners[indices[i / 3 * 3 + (i + 1) % 3]];
      for (float share : {0.f, .5f, .25f, random.Unit(), random.Unit()}) {
        const Vector3 position = from + (to - from) * share;
        positions.emplace_back(position.x, position.z);
      }
    }
    for (float x = 0; x <= kSide; x += .5f)
      for (float z = 0; z <= kSide; z += .5f) positions.emplace_back(x, z);
    // Rounding can push a point on the border slightly outside, where a miss would be correct.
    // Here y holds the z coordinate.
    std::erase_if(positions, [](Vector2 p) { return std::min(p.x, p.y) < 0 || std::max(p.x, p.y) > kSide; });
    return positions;
  }
};

struct CollidersTest : testing::Test {
  void TearDown() override { Scenes::Clear(); }
};

}  // namespace

TEST_F(CollidersTest, NoRaySlipsThroughAnEdgeOrVertexOfTheTerrain) {
  const Hills hills;
  auto& land = Scenes::CreateObject("Land").AddComponent<MeshCollider>();
  land.SetTriangles(hills.corners, hills.indices);
  int misses = 0;
  // Exactly one hit is wanted, as two triangles sharing an edge must not both report it.
  for (const Vector2& position : hills.CriticalPositions())
    misses += RayCasts::Below(position.x, position.y, 40).size() != 1;
  EXPECT_EQ(misses, 0) << "from above";
  // Camera rays hit the same positions from various directions.
  misses = 0;
  RandomSequence random(9);
  for (const Vector2& position : hills.CriticalPositions()) {
    Collider::Hit below, hit;
    // Positions near the border are left out of the slanted test.
    if (std::min(position.x, position.y) < 1 || std::max(position.x, position.y) > Hills::kSide - 1) continue;
    ASSERT_TRUE(land.IntersectsBelow(position.x, 40, position.y, below));
    // The eye is placed relative to a point known to be on the surface, so a ray towards it has to
    // hit.
    const Vector3 eye = below.point + Vector3{random.SignedUnit() * 20, 25, random.SignedUnit() * 20};
    misses += !land.Intersects({eye, normalised(below.point - eye)}, hit);
  }
  EXPECT_EQ(misses, 0) << "from the camera";
}

TEST_F(CollidersTest, FollowsItsObjectWithinTheSameFrame) {
  SceneObject& house = Scenes::CreateObject("House");
  // The box is centred on its object, so its top is at 2 and it reaches to 1 in x and 3 in z.
  house.AddComponent<BoxCollider>().m_Size = {2, 4, 6};
  const auto heightAt = [](float x, float z) {
    const auto& hits = RayCasts::Below(x, z, 40);
    return hits.empty() ? -1 : hits[0].point.y;
  };
  EXPECT_FLOAT_EQ(heightAt(0, 3), 2) << "edges belong to the box";
  EXPECT_FLOAT_EQ(heightAt(2.5f, 0), -1);
  house.SetRotation(fromEuler(0, 90, 0));
  // After the quarter turn the long side lies along x, and 2.5 is within 3.
  EXPECT_FLOAT_EQ(heightAt(2.5f, 0), 2);
  house.SetPosition({10, 1, 0});
  EXPECT_FLOAT_EQ(heightAt(2.5f, 0), -1);
  // The top moves up by 1 with the object, and 12.5 is 2.5 away from its new centre.
  EXPECT_FLOAT_EQ(heightAt(12.5f, 0), 3);
  house.SetActive(false);
  EXPECT_FLOAT_EQ(heightAt(12.5f, 0), -1) << "hidden";
  house.SetActive(true);
  house.Destroy();
  EXPECT_FLOAT_EQ(heightAt(12.5f, 0), -1) << "destroyed, though its frame has not ended";
}

TEST_F(CollidersTest, FindsTheNearestHitWithItsNormalAndAllHits) {
  // The nearest wall is created neither first nor last, so the order of creation cannot give the
  // right answer by chance.
  for (float z : {9.f, 5.f, 7.f}) {
    SceneObject& wall = Scenes::CreateObject("Wall" + std::to_string(int(z)));
    wall.SetPosition({0, 0, z});
    wall.AddComponent<BoxCollider>().m_Size = {4, 4, 1};
  }
  Collider::Hit hit;
  const Ray ahead{{1, 1, 0}, kForward};
  ASSERT_TRUE(RayCasts::Nearest(ahead, hit));
  EXPECT_EQ(hit.collider->GetObject().GetName(), "Wall5");
  // The wall at 5 is 1 deep, so its front is at 4.5.
  EXPECT_FLOAT_EQ(hit.distance, 4.5f);
  EXPECT_EQ(hit.point, Vector3(1, 1, 4.5f));
  EXPECT_EQ(hit.normal, -kForward);
  EXPECT_EQ(RayCasts::All(ahead).size(), 3u);
  EXPECT_FALSE(RayCasts::Nearest({{1, 3, 0}, kForward}, hit)) << "over the walls";
  EXPECT_FALSE(RayCasts::Nearest({{1, 1, 20}, kForward}, hit)) << "behind the ray";
}
