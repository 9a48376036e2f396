/*
 * Checks which ground lies under a point, how fog follows the player's level, and which material
 * the ground has in a season. The tests build square colliders and step the scene themselves, so
 * the results after a given time are repeatable. Levels are set through experience points. The
 * static flag that hides fog outlives a test, so it is reset together with the scene.
 */
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "economy/Economy.h"
#include "economy/ProgressionTables.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "presentation/land/FogOfWar.h"
#include "presentation/land/TerrainTier.h"
#include "world/WeatherManager.h"

namespace {

struct IslandTest : testing::Test {
  void SetUp() override {
    Clock::SetManual(true);
    Resources::SetFolder(dataFolder());
    ExperienceDatabase::Instance().LoadDatabase();
  }
  void TearDown() override {
    FogOfWar::s_TutorialHideFog = false;
    Scenes::Clear();
  }

  static void Seconds(float seconds) {
    // Forty steps make a second, and .5 rounds to the nearest step: .025 seconds give int(1.5),
    // one step.
    for (int step = int(seconds * 40 + .5f); step > 0; step--) {
      Clock::BeginStep(Clock::kStep);
      Scenes::Step();
      Scenes::EndFrame();
    }
  }
  // A horizontal square collider, 10 units wide.
  static MeshCollider& MakeSquare(SceneObject& object, float height) {
    auto& collider = object.AddComponent<MeshCollider>();
    // Two triangles share the diagonal from corner 0 to corner 2. The coordinates are relative to
    // the object, so its position moves the square.
    collider.SetTriangles({{-5, height, -5}, {-5, height, 5}, {5, height, 5}, {5, height, -5}}, {0, 1, 2, 0, 2, 3});
    return collider;
  }
  // The fog belongs to the levels from fromLevel up to, but not including, untilLevel.
  static FogOfWar& MakeFog(int fromLevel, int untilLevel) {
    SceneObject& object = Scenes::CreateObject("Fog");
    MakeSquare(object, 3);
    auto& fog = object.AddComponent<FogOfWar>();
    fog.m_MinXPLevel = fromLevel, fog.m_UnlockXPLevel = untilLevel;
    return fog;
  }
  static void SetLevel(int level) {
    Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(level));
    Economy::Instance().RefreshXpLevel();
    // A failed ASSERT leaves only this function; the calling test is marked as failed but
    // continues.
    ASSERT_EQ(Economy::Instance().XpLevelTruncated(), level);
  }
};

}  // namespace

TEST_F(IslandTest, TheHighestTierCountsAndSharedEdgesAreBuildable) {
  const auto make = [](const char* name, Vector3 position, bool canBuild) -> SceneObject& {
    SceneObject& object = Scenes::CreateObject(name);
    object.SetPosition(position);
    MakeSquare(object, 0);
    object.AddComponent<TerrainTier>().m_CanBuildOn = canBuild;
    return object;
  };
  // Wild covers x from -5 to 5 and Buildable from 5 to 15 at the same height, so they share the
  // edge x = 5. Bottom lies below Wild.
  SceneObject& wild = make("Wild", {0, 2, 0}, false);
  make("Buildable", {10, 2, 0}, true);
  make("Bottom", {0, -2, 0}, true);
  SceneObject& roof = Scenes::CreateObject("Roof");  // has no TerrainTier
  MakeSquare(roof, 9);
  const auto groundAt = [](float x) {
    Collider::Hit hit;
    // The search starts at height 40, above Roof at 9, which must be passed over because it has no
    // tier.
    const TerrainTier* tier = TerrainTier::FindGround(x, 40, 0, hit);
    return tier ? tier->GetObject().GetName() : "";
  };
  EXPECT_EQ(groundAt(0), "Wild");
  EXPECT_EQ(groundAt(5), "Buildable") << "a shared edge";
  EXPECT_EQ(groundAt(20), "");
  // An inactive tier no longer counts, so the one below it is found.
  wild.SetActive(false);
  EXPECT_EQ(groundAt(0), "Bottom");
}

TEST_F(IslandTest, FogFollowsThePlayersLevel) {
  SetLevel(2);
  FogOfWar& fog = MakeFog(3, 5);
  // The fog loses about .1 a second: 1 falls to .5 after 5 seconds and to .2 after 8, which is
  // below the quarter that blocks taps.
  Seconds(5);
  EXPECT_NEAR(fog.GetOpacity(), .5f, .01f) << "it fades out slowly";
  EXPECT_TRUE(FogOfWar::IsClosed(0, 0, 2)) << "it blocks taps above a quarter of its opacity";
  Seconds(3);
  // The level is an argument of its own, so the same fog can be asked about any level, whatever
  // the player's current one is.
  EXPECT_FALSE(FogOfWar::IsClosed(0, 0, 2));
  SetLevel(3);
  Seconds(2);
  EXPECT_EQ(fog.GetOpacity(), 1);
  EXPECT_TRUE(FogOfWar::IsClosed(0, 0, 3));
  EXPECT_FALSE(FogOfWar::IsClosed(8, 0, 3)) << "outside of it";
  EXPECT_FALSE(FogOfWar::IsClosed(0, 0, 5)) << "from the level that unlocks it";

  // The flag makes the fog fade by .625 a step: from 1 to .375, and then to 0, where it stops
  // instead of going negative.
  FogOfWar::s_TutorialHideFog = true;
  Seconds(Clock::kStep);
  EXPECT_FLOAT_EQ(fog.GetOpacity(), .375f);
  Seconds(Clock::kStep);
  EXPECT_EQ(fog.GetOpacity(), 0);
  EXPECT_TRUE(FogOfWar::IsClosed(0, 0, 3)) << "the area stays locked while the opening hides its fog";
}

TEST_F(IslandTest, TiersChangeTheirMaterialWithTheSeason) {
  SceneObject& object = Scenes::CreateObject("Tier");
  auto& renderer = object.AddComponent<MeshRenderer>();
  const auto own = Material::Create("World/Solid"), snow = Material::Create("World/Solid");
  renderer.SetSharedMaterial(own, 0);
  // A second slot shows that the change is not limited to the first one.
  renderer.SetSharedMaterial(own, 1);
  object.AddComponent<TerrainTier>().m_WinterMaterial = snow;
  WeatherManager& weather = WeatherManager::Instance();
  weather.SetSeasonWinter();
  // The tier changes its material during a step, so each new season needs one before the check.
  Seconds(Clock::kStep);
  EXPECT_EQ(renderer.GetSharedMaterial(0), snow);
  EXPECT_EQ(renderer.GetSharedMaterial(1), snow) << "in all slots";
  weather.SetSeasonSpring();
  Seconds(Clock::kStep);
  EXPECT_EQ(renderer.GetSharedMaterial(1), own) << "a season without a material of its own";
}
