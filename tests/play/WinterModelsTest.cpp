/*
 * Puts a late village into winter and compares the model that each building shows with its winter
 * template, by name.
 */
#include "engine/objects/ObjectTemplate.h"
#include "play/Player.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

namespace {

using WinterModels = Player;

TEST_F(WinterModels, AreUsedByEveryBuildingThatHasOne) {
  LoadVillage("LateGame");
  WeatherManager::Instance().SetSeasonWinter();
  Pass(1);
  for (const auto& building : World().GetAllBuildings()) {
    const auto winter = Resources::LoadTemplate(building->GetDatabaseObjectString("AssetPrefabWinter"));
    // Buildings without a winter template, or still being built or upgraded, are left out.
    if (!winter || building->IsInBuildOrUpgradeState()) continue;
    ASSERT_TRUE(building->GetRenderAsset()) << building->GetDatabaseID();
    EXPECT_EQ(building->GetRenderAsset()->GetName(), winter->GetName());
  }
}

}  // namespace
