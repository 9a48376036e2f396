#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "economy/SettingsDatabase.h"
#include "presentation/FlatLandFixture.h"
#include "presentation/land/DecalManager.h"

namespace {

// The middle of a decal and how far its corners reach round it.
struct Place {
  explicit Place(const DecalManager::Decal& decal)
      : middle((decal.m_pos[0] + decal.m_pos[2]) * .5f), half(glm::abs(decal.m_pos[0] - middle)) {}
  Vector3 middle, half;
};

}  // namespace

TEST_F(FlatLandFixture, EachSeasonScattersItsOwnDecalsWhereTheyBelong) {
  DecalDatabase::Instance().LoadFromData(
      "ID,Image,Spring,Summer,Autumn,Winter,Width,Height,Vertical,Location,SlopeThresh,AllignWithTerrain\n"
      "Nothing,Pebbles,0,0,0,0,1,1,false,,1,false\n"
      "Leaves,Leaves,0,30,0,1500,1,1,false,,0.1,true\n"
      "Blades,Blades,0,5,0,0,1,2,true,,0.1,false\n"
      "Shells,Shells,0,20,0,0,1,1,false,Bay,0.1,false\n"
      "Ash,Ash,0,20,0,0,1,1,false,Nowhere,0.1,false\n"
      "Moss,Moss,0,20,0,0,1,1,false,Cellar,0.1,false\n",
      true);
  EXPECT_EQ(DecalDatabase::Instance().GetDecalData().size(), 5u);
  for (const char* edge : {"DECAL_MIN_X", "DECAL_MIN_Z"}) SettingsDatabase::Instance().SetSetting(edge, "-25");
  for (const char* edge : {"DECAL_MAX_X", "DECAL_MAX_Z"}) SettingsDatabase::Instance().SetSetting(edge, "25");

  SceneObject& object = Scenes::CreateObject("Decals");
  object.AddComponent<TexturePageLoader>().AddPageFile({.m_TexturePagePath = "Pages/Decals.xml", .m_Tag = ""});
  auto& manager = object.AddComponent<DecalManager>();
  const auto mark = [&](const char* name, Vector3 place, Vector3 scale) {
    SceneObject& marker = Scenes::CreateObject(name, &object);
    marker.SetPosition(place);
    marker.SetLocalScale(scale);
  };
  mark("Bay", {10, kHeight, 10}, {4, 1, 8});
  mark("Cellar", {0, kHeight - 5, 0}, {9, 1, 9});

  WeatherManager::Instance().SetSeasonSummer();
  Seconds(1);
  const auto& decals = manager.GetDecals();
  ASSERT_EQ(decals.size(), 30u + 5 + 20) << "none in the cellar, and none where there is no marker";
  for (size_t i = 0; i < decals.size(); i++) {
    const Place place(decals[i]);
    EXPECT_LE(std::max(std::abs(place.middle.x), std::abs(place.middle.z)), 20) << "never on the sea";
    const bool isUpright = i >= 30 && i < 35;
    EXPECT_NEAR(place.middle.y, isUpright ? kHeight + 1 : kHeight + .01f, .001f);
    EXPECT_NEAR(place.half.y, isUpright ? 1 : 0, .001f);
    if (i >= 35) {
      const float x = (place.middle.x - 10) / 2, z = (place.middle.z - 10) / 4;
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
