#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "hud/MenuLayerHUD.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "play/MenuPlayer.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

namespace {

using Menu = MenuLayerHUDContext;

class ContextMenu : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    LoadVillage("LateGame");
  }
  static bool IsOpen() { return findLayer<Menu>()->IsFullyOpen(); }
  void Deselect() {
    World().CancelCurrentSelection();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
};

TEST_F(ContextMenu, ButtonsLeadToTheirScreens) {
  const struct {
    const char *building, *button, *page, *popup;
  } kCases[] = {{"PrizeWheel", "PlaySpinner", Page::Casino, nullptr},
                {"VillageSign", "NameCamp", nullptr, Popup::CampName},
                {"Fountain", "SellDecor", nullptr, Popup::Generic},
                {"CampFire", "CampStatus", Page::CampStatus, nullptr}};
  for (const auto& one : kCases) {
    SCOPED_TRACE(one.button);
    TapBuilding(one.building);
    Pass(1.5);
    Screenshot(std::string("context-") + one.building);
    PressContextButton(one.button);
    ASSERT_TRUE(one.page ? WaitForPage(one.page) : WaitForPopup(one.popup));
    Pass(3);  // the wheel takes no input until it is set up
    PressBack();
    Deselect();
  }
}

TEST_F(ContextMenu, ASaleNamesWhatThePlayerGets) {
  for (const char* building : {"Fountain", "GoldenGull"}) {
    SCOPED_TRACE(building);
    if (!World().FindBuildingByID(building)) World().SpawnBuilding(building, FindFreeGround())->StartBuild();
    const int coins = Economy::Instance().Coins();
    TapBuilding(building);
    PressContextButton("SellDecor");
    ASSERT_TRUE(WaitForPopup(Popup::Generic));
    Screenshot(std::string("sell-") + building);
    const std::string promise = Screen::Read("Var:Message");
    Press(MenuLayerGenericPopup::eButtonOne);
    ASSERT_TRUE(WaitForPage(Page::HUD));
    const int refund = Economy::Instance().Coins() - coins;
    EXPECT_EQ(refund > 0, building == std::string("Fountain"));
    EXPECT_EQ(promise, refund > 0 ? phraseWith("SellDecorPopupMsg", {std::to_string(refund)})
                                  : phrase("SellDecorPopupWorthlessMsg"));
  }
}

TEST_F(ContextMenu, ARemovalIsSpedUpCancelledAndCompleted) {
  const Ref<Building> tree = TapBuilding("ATree_1x1");
  PressContextButton("Remove");
  ASSERT_EQ(tree->GetBuildState(), Building::eBuildState_Removing);
  ASSERT_TRUE(WaitUntil([] { return HasContextButton("CancelRemove"); }));
  Screenshot("context-removing");
  EXPECT_EQ(Screen::Read("BuildingName"), phrase(tree->GetNameTag()));
  EXPECT_TRUE(tree->IsShowingContextMenu());

  PressContextButton("SpeedUp");
  ASSERT_TRUE(WaitForPopup(Popup::SpeedUp));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  if (World().GetSelectedBuilding() != tree) TapBuilding(tree);
  PressContextButton("CancelRemove");
  EXPECT_EQ(tree->GetBuildState(), Building::eBuildState_Idle);

  Deselect();
  EXPECT_FALSE(Screen::Shows("BuildingName"));
  EXPECT_FALSE(tree->IsShowingContextMenu());

  TapBuilding(tree);
  PressContextButton("Remove");
  Skip(600);
  PressContextButton("CompleteRemoval");
  EXPECT_FALSE(tree);
}

TEST_F(ContextMenu, AnUpgradeThatEndsUnderTheMenuIsCollectedByItsButton) {
  LoadVillage("EarlyGame");
  const Ref<Building> well = World().FindBuildingByID("Well");
  well->StartUpgrade();
  TapBuilding(well);
  Skip(well->GetUpgradeTimeLeft() + 60);
  PressContextButton("UpgradeComplete");
  EXPECT_EQ(well->GetLevel(), 2);
}

TEST_F(ContextMenu, TheBoatHouseOffersAnExpeditionWhenItsBoatIsHome) {
  const Ref<Building> boatHouse = World().FindBuildingByID("BoatHouse");
  Skip(2 * 3600);
  Economy::Instance().SetResourceAmount("Plank", 0);  // space for the catch
  ASSERT_TRUE(WaitUntil([&] { return boatHouse->HasHarvestAction(); }, 120));
  boatHouse->Harvest();
  Settle();
  TapBuilding(boatHouse);
  EXPECT_TRUE(WaitForPage(Page::Harvest));
}

TEST_F(ContextMenu, ABoatHouseWithoutABoatTellsWhichLevelItNeeds) {
  const Ref<Building> boatHouse = World().FindBuildingByID("BoatHouse");
  boatHouse->SetLevel(1);
  TapBuilding(boatHouse);
  EXPECT_EQ(Screen::Read("claimText"), phraseWith("UpgradeToLevel", {"2"}));
}

TEST_F(ContextMenu, AScavengingSpotIsSearchedAndTheAlertLeadsToTheFind) {
  const auto isFind = [](const Ref<Building>& one) { return dynamic_cast<ScavengableBuilding*>(one.Get()); };
  Skip(3600);
  const auto& buildings = World().GetAllBuildings();
  ASSERT_TRUE(WaitUntil([&] { return std::ranges::any_of(buildings, isFind); }, 60));
  const Ref<Building> find = *std::ranges::find_if(buildings, isFind);
  TapBuilding(find);
  PressContextButton("Scavenge");
  EXPECT_TRUE(find->HasInProgressAction());

  const People& people = World().GetPeopleManager().GetAllPeople();
  const Person& finder =
      **std::ranges::find_if(people, [&](const PersonPtr& one) { return one->GetAllocatedBuilding() == find; });
  Deselect();
  LookAt(World().FindBuildingByID("CampFire")->GetPosition());
  ASSERT_TRUE(WaitUntil([&] { return !find; }, 300));
  ASSERT_TRUE(WaitUntil([] { return Screen::Read("Alert_Message") == phrase("Alert_ScavengeComplete"); }, 30));
  EXPECT_FALSE(IsCentred(finder.GetAICharacter()->GetPosition()));
  Press("HUD_notificationBG");
  Pass(1);
  Screenshot("find");
  EXPECT_TRUE(finder.IsCarryingResource());
  EXPECT_TRUE(IsCentred(finder.GetAICharacter()->GetPosition()));
}

TEST_F(ContextMenu, InAStormTheCampFireGathersAndDismissesTheVillagers) {
  WeatherManager::Instance().StartWeatherEvent();
  TapBuilding("CampFire");
  PressContextButton("GatherAtFire");
  PressContextButton("ReturnToWork");
  PressContextButton("CampStatus");
  ASSERT_TRUE(WaitForPage(Page::CampStatus));
  PressContextButton("QuestBoard");
  EXPECT_TRUE(WaitForPage(Page::Quests));
}

TEST_F(ContextMenu, ASingleActionRunsAtOnceAndTheMenuStaysClosedOnItsPanel) {
  const Ref<Building> field = TapBuilding("SunnyField");
  PressContextButton("CancelHarvest");
  Deselect();
  TapBuilding(field);
  ASSERT_TRUE(WaitForPage(Page::Harvest));
  Pass(1);
  EXPECT_FALSE(IsOpen());
  EXPECT_FALSE(Screen::Shows("BuildingName"));
}

TEST_F(ContextMenu, APanelThatClosesDoesNotUncoverTheNameForAMoment) {
  TapBuilding("Workshop");
  const auto showsName = [] { return Screen::Shows("NamePlate"); };
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  ASSERT_TRUE(WaitUntil([&] { return IsOpen() && !showsName(); })) << "the workbench covers it";
  PressBack();
  EXPECT_FALSE(WaitUntil(showsName, 1));

  for (const char* id : {"Workshop", "Fountain"}) {  // selected by the game, which opens no panel
    World().SelectBuilding(World().FindBuildingByID(id), false);
    Pass(1);
    EXPECT_EQ(Screen::Read("NamePlate/BuildingName"), phrase(id));
  }
}

TEST_F(ContextMenu, TheShelterLeadsToItsPeople) {
  Press(MenuLayerHUD::ePeople);
  ASSERT_TRUE(WaitForPage(Page::GetPeople));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  World().SelectBuilding(World().FindBuildingByID("Shelter1"), false);  // a tap would open its panel at once
  PressContextButton("People");
  EXPECT_TRUE(WaitForPage(Page::CampStatus));
}

TEST_F(ContextMenu, AnyActionOnARuinAsksForRepair) {
  const Ref<Building> well = World().FindBuildingByID("Well");
  well->ApplyDamage(well->GetMaxHP());
  Pass(.1);
  World().SelectBuilding(well, false);  // a tap would offer the repair at once
  ASSERT_TRUE(WaitUntil(IsOpen));
  Screenshot("context-ruin");
  EXPECT_TRUE(HasContextButton("Repair"));
  EXPECT_EQ(Screen::Find("Option1Image")->GetOpacity(), .5f);
  Press(Menu::eOption1);
  ASSERT_TRUE(WaitForPage(Page::Repair));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  World().SelectBuilding(well, false);
  PressContextButton("Repair");
  EXPECT_TRUE(WaitForPage(Page::Repair));
}

TEST_F(ContextMenu, ATapThatWaitsForTheAnimationIsNotPassedToAnotherBuilding) {
  const Ref<Building> tree = World().FindBuildingByID("BTree_1x1");
  TapBuilding("ATree_1x1");
  ASSERT_FALSE(IsOpen());
  Tap(Screen::FindButton(Menu::eOption0).value());
  ASSERT_EQ(peekMenuEvent(), Menu::eOption0);
  World().SelectBuilding(tree, true);
  Pass(1);
  EXPECT_EQ(tree->GetBuildState(), Building::eBuildState_Idle);
  EXPECT_EQ(peekMenuEvent(), 0);
}

}  // namespace
