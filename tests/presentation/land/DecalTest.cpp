/*
 * Loads a small decal table, scatters its decals over flat ground and checks their number and
 * position in summer, winter and spring. Decals come in the order of their rows, so an index tells
 * which rule applies: in summer 0 to 29 are leaves, 30 to 34 upright blades and 35 to 54 shells
 * within a marker. The table, the edges and the markers are set up before the scene steps, because
 * the manager places decals during those steps.
 */
#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "economy/SettingsDatabase.h"
#include "presentation/FlatLandFixture.h"
#include "presentation/land/DecalManager.h"

namespace {

// The bounds of a decal.
struct Bounds {
  // Corners 0 and 2 are opposite each other, so their average is the centre. The absolute value
  // makes the half size positive whichever corner comes first.
  explicit Bounds(const DecalManager::Decal& decal)
      : middle((decal.m_pos[0] + decal.m_pos[2]) * .5f), half(glm::abs(decal.m_pos[0] - middle)) {}
  Vector3 middle, half;
};

using DecalTest = FlatLandFixture;

}  // namespace

TEST_F(DecalTest, ScattersEachSeasonsDecalsByTheirPlacementRules) {
  DecalDatabase::Instance().LoadFromData(
      "ID,Image,Spring,Summer,Autumn,Winter,Width,Height,Vertical,Location,SlopeThresh,AllignWithTerrain\n"
      "Nothing,Pebbles,0,0,0,0,1,1,false,,1,false\n"
      "Leaves,Leaves,0,30,0,1500,1,1,false,,0.1,true\n"
      "Blades,Blades,0,5,0,0,1,2,true,,0.1,false\n"
      "Shells,Shells,0,20,0,0,1,1,false,Bay,0.1,false\n"
      "Ash,Ash,0,20,0,0,1,1,false,Nowhere,0.1,false\n"
      "Moss,Moss,0,20,0,0,1,1,false,Cellar,0.1,false\n",
      true);
  // Six rows go in and five remain: the one with 0 in all four seasons is dropped.
  EXPECT_EQ(DecalDatabase::Instance().GetDecalData().size(), 5u);
  // The edges are wider than the 20 units within which decals may lie, so some random spots are
  // unsuitable. The full counts below show that no decal is lost to them.
  for (const char* edge : {"DECAL_MIN_X", "DECAL_MIN_Z"}) SettingsDatabase::Instance().SetSetting(edge, "-25");
  for (const char* edge : {"DECAL_MAX_X", "DECAL_MAX_Z"}) SettingsDatabase::Instance().SetSetting(edge, "25");

  SceneObject& object = Scenes::CreateObject("Decals");
  object.AddComponent<TexturePageLoader>().AddPageFile({.m_TexturePagePath = "Pages/Decals.xml", .m_Tag = ""});
  auto& manager = object.AddComponent<DecalManager>();
  const auto addMarker = [&](const char* name, Vector3 position, Vector3 scale) {
    SceneObject& marker = Scenes::CreateObject(name, &object);
    marker.SetPosition(position);
    marker.SetLocalScale(scale);
  };
  addMarker("Bay", {10, kHeight, 10}, {4, 1, 8});
  addMarker("Cellar", {0, kHeight - 5, 0}, {9, 1, 9});

  WeatherManager::Instance().SetSeasonSummer();
  Seconds(1);
  // Being a reference, it also shows the lists of the later seasons.
  const auto& decals = manager.GetDecals();
  ASSERT_EQ(decals.size(), 30u + 5 + 20) << "a marker is missing, and another is too far below the ground";
  for (size_t i = 0; i < decals.size(); i++) {
    const Bounds bounds(decals[i]);
    EXPECT_LE(std::max(std::abs(bounds.middle.x), std::abs(bounds.middle.z)), 20) << "never on the sea";
    const bool isUpright = i >= 30 && i < 35;
    // A blade is 2 high and stands on the ground, so its middle is 1 above it. A flat decal lies
    // .01 above the ground.
    EXPECT_NEAR(bounds.middle.y, isUpright ? kHeight + 1 : kHeight + .01f, .001f);
    EXPECT_NEAR(bounds.half.y, isUpright ? 1 : 0, .001f);
    if (i >= 35) {
      // Dividing by half the marker's scale, 4 / 2 and 8 / 4, turns its ellipse into a circle of
      // radius 1. The point (12, 10) on its rim gives x = 1 and z = 0.
      const float x = (bounds.middle.x - 10) / 2, z = (bounds.middle.z - 10) / 4;
      EXPECT_LE(x * x + z * z, 1.001f);
    }
  }

  WeatherManager::Instance().SetSeasonWinter();
  Seconds(1);
  EXPECT_EQ(decals.size(), 1500u);
  WeatherManager::Instance().SetSeasonSpring();
  Seconds(1);
  EXPECT_TRUE(decals.empty());
}
