/*
 * Checks the sea's mesh and waves, scrolling textures and shore foam around the fixture's flat
 * land. The sea builds its mesh and prepares its waves while the scene steps, so most tests wait
 * before they look. Wave frames have no number to read; the tests tell them apart by comparing the
 * heights of all vertices. The effect tests step one object and read its texture offset, or its
 * scale and rotation.
 */
#include "presentation/FlatLandFixture.h"
#include "presentation/sea/ScrollingWater.h"
#include "presentation/sea/SeaFoam.h"
#include "presentation/sea/WaterPlane.h"

namespace {

class SeaTest : public FlatLandFixture {
 protected:
  void SetUp() override {
    FlatLandFixture::SetUp();
    m_sea = &Scenes::CreateObject("Sea").AddComponent<WaterPlane>();
    // The area extends 60 units from the origin in each direction, well beyond the land in the
    // middle.
    m_sea->m_TL = {-60, 0, -60};
    m_sea->m_BR = {60, 0, 60};
  }
  // The vertex heights, which identify the frame that is shown.
  std::vector<float> GetHeights() const {
    std::vector<float> heights;
    for (const WaterPlane::Vertex& vertex : m_sea->GetMesh()) heights.push_back(vertex.position.y);
    return heights;
  }
  // The frames that are shown until this many changes.
  std::vector<std::vector<float>> Record(int changes) {
    std::vector<std::vector<float>> shown{GetHeights()};
    // A frame that stays for several steps is recorded once. The limit ends the loop if the sea
    // stands still, and the caller's check of the size then fails.
    for (int steps = 0; int(shown.size()) <= changes && steps < 10000; steps++) {
      Steps(1);
      if (GetHeights() != shown.back()) shown.push_back(GetHeights());
    }
    return shown;
  }

  WaterPlane* m_sea = nullptr;
};

using SeaEffectsTest = FlatLandFixture;

}  // namespace

TEST_F(SeaTest, CoversLowTerrainWithoutGaps) {
  Seconds(3);
  const WaterPlane::MeshPtr sea = m_sea->GetBaseMesh();
  ASSERT_TRUE(sea);
  // Every point at sea is in exactly one triangle, and points inland are in none.
  const auto count = [&](float x, float z) {
    int triangles = 0;
    for (size_t i = 0; i < sea->size(); i += 3) {
      bool isInside = true;
      for (size_t vertex = 0; vertex < 3; vertex++) {
        const Vector3 a = (*sea)[i + vertex].position, b = (*sea)[i + (vertex + 1) % 3].position;
        // The cross product is negative when the point is on the inner side of this edge, so a
        // triangle with the opposite winding contains nothing. A point exactly on an edge gives 0
        // and is in neither neighbour, so the samples must not fall on edges.
        isInside &= (b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x) < 0;
      }
      triangles += isInside;
    }
    return triangles;
  };
  for (float x = -55.3f; x < 55; x += 3.7f)
    for (float z = -55.1f; z < 55; z += 4.3f) {
      // The band from 13 to 21 is left out, because the shore lies there and either answer is
      // acceptable.
      const bool isSea = std::max(std::abs(x), std::abs(z)) > 21, isLand = std::max(std::abs(x), std::abs(z)) < 13;
      if (isSea || isLand) {
        ASSERT_EQ(count(x, z), isSea) << x << " " << z;
      }
    }
}

TEST_F(SeaTest, WavesAreBakedOnceAndThenPlayPingPong) {
  // The result holds the first state and 99 changes, so 100 entries. Entry 50 is the turning
  // point: 51 equals 49, 52 equals 48, and so on to 97 and 3.
  const auto frames = Record(1 + 49 + 49);
  ASSERT_EQ(frames.size(), 100u);
  for (size_t i = 1; i < 48; i++) EXPECT_EQ(frames[i + 50], frames[50 - i]) << i;  // in reverse
  // A list of zeros is the flat sea. It may appear once, before the waves are ready, but must not
  // be part of the cycle.
  EXPECT_EQ(std::count(frames.begin(), frames.end(), std::vector<float>(m_sea->GetBaseMesh()->size())), 1);

  float highest = 0;
  for (const WaterPlane::Vertex& vertex : m_sea->GetMesh()) highest = std::max(highest, std::abs(vertex.position.y));
  EXPECT_GT(highest, .02f);
  EXPECT_LE(highest, 2 * m_sea->m_DesiredWaveHeight + .0001f);

  m_sea->m_MovementEnabled = false;
  const auto still = GetHeights();
  Seconds(1);
  EXPECT_EQ(GetHeights(), still);
}

TEST_F(SeaTest, ChangingTheQuadSizeRebuildsTheMesh) {
  Seconds(3);
  const size_t vertices = m_sea->GetBaseMesh()->size();
  m_sea->m_DesiredQuadSize = 7.6f;
  Seconds(3);
  // Larger quads must leave less than a third of the vertices.
  EXPECT_LT(m_sea->GetBaseMesh()->size() * 3, vertices);
  // A size of 0 is accepted and gives an empty mesh.
  m_sea->m_DesiredQuadSize = 0;
  Seconds(1);
  EXPECT_TRUE(m_sea->GetMesh().empty());
}

TEST_F(SeaEffectsTest, TexturesScrollStraightOrInACircle) {
  const auto flow = [](Vector2 direction, bool isCircular, float speed) {
    SceneObject& object = Scenes::CreateObject("Water");
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetSharedMaterial(Material::Create("World/Billboard"));
    auto& water = object.AddComponent<ScrollingWater>();
    water.m_FlowDir = direction, water.m_CircularFlow = isCircular, water.m_Speed = speed;
    Seconds(1);
    return renderer.GetSharedMaterial()->m_TextureOffset;
  };
  // One second at speed .5 moves the offset by (1.25, -.25), which wraps to (.25, .75).
  EXPECT_LT(distance(flow({2.5f, -.5f}, false, .5f), Vector2(.25f, .75f)), .001f);
  // In a circle the speed is in degrees per second: after one second (2, 0) has turned by 90
  // degrees to (0, 2), and this offset is not wrapped.
  EXPECT_LT(distance(flow({2, 0}, true, 90), Vector2(0, 2)), .001f);
}

TEST_F(SeaEffectsTest, FoamShrinksToNothingAndReturnsRotated) {
  SceneObject& foam = Scenes::CreateObject("Foam");
  foam.SetLocalScale({4, 2, 1});
  foam.AddComponent<SeaFoam>();
  float shortest = 4, longestAfter = 0;
  for (int step = 0; step < 100; step++) {
    Steps(1);
    shortest = std::min(shortest, foam.GetLocalScale().x);
    // Recording starts once the length has passed below zero; otherwise the initial length of 4
    // would count as the return.
    if (shortest < 0) longestAfter = std::max(longestAfter, foam.GetLocalScale().x);
  }
  EXPECT_NEAR(shortest, 0, .12f);
  EXPECT_NEAR(longestAfter, 4, .12f);
  EXPECT_FALSE(sameRotation(foam.GetLocalRotation(), identityRotation()));
}
