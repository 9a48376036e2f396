#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ObjectDatabase.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "play/MenuPlayer.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "world/Building.h"

namespace {

using Menu = MenuLayerHUDBuildMenu;

class BuildMenu : public MenuPlayer {
 protected:
  static Menu& Tray() { return *Menu::GetInstance(); }
  static bool Offers(const std::string& id) { return std::ranges::count(Menu::GetCurrentCategoryData(), id) > 0; }
};

TEST_F(BuildMenu, AWorkshopIsDraggedOutRefusedOnBadGroundPlacedAndCollected) {
  MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(600);  // a builder's bubble would take the last tap
  Screenshot("new-village");
  EXPECT_NE(Screen::Read("HUDNotificationsText"), "");
  BuildCampFire();
  OpenBuildMenu();
  Screenshot("new-build-menu");
  EXPECT_FALSE(Screen::Shows("XP_Null"));

  const int coins = Economy::Instance().Coins();
  const Ref<Building> workshop = DragCardTo("Workshop", World().FindBuildingByID("CampFire")->GetPosition());
  ASSERT_TRUE(workshop);
  Pass(.3);
  Screenshot("new-refused");
  EXPECT_FALSE(Menu::IsOpen());
  EXPECT_FALSE(workshop->HasBeenPlaced());
  EXPECT_TRUE(Screen::Says(phrase("cantPlaceBuildingOccupiedSpace")));

  Drag(OnScreen(workshop->GetPosition()), OnScreen(FindFreeGround()));
  ASSERT_TRUE(workshop && workshop->HasBeenPlaced());
  EXPECT_EQ(Screen::Read("VAR:Coins"), std::to_string(coins - 20));

  OpenBuildMenu();
  EXPECT_EQ(Screen::Read(ShowCard("Workshop") + "/UnlockLevel_Text"), phrase("BuildInProgress"));
  Screenshot("new-being-built");
  PressBack();

  ASSERT_TRUE(WaitUntil([&] { return workshop->GetBuildTimeLeft() == 7; }, 60));
  Screenshot("new-building");
  EXPECT_TRUE(Screen::Says("7s"));
  ASSERT_TRUE(WaitUntil([&] { return workshop->HasHarvestAction(); }, 10));
  Pass(1);
  Screenshot("new-built");

  const std::string shown = Screen::Read("VAR:XP");
  Tap(OnScreen(workshop->GetPosition()));
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Idle);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  Screenshot("new-collected");
  EXPECT_NE(Screen::Read("VAR:XP"), shown);
}

TEST_F(BuildMenu, APressShowsTheMaterialsAndOnlyADragToTheRightTakesTheCardOut) {
  LoadVillage("LateGame");
  Screenshot("late-village");
  const std::string card = ShowCard("Bench");
  Screenshot("late-decorations");
  const Vector2 onCard = *Screen::PositionOf(card + "/ItemName");
  const Vector2 onNextCard = *Screen::PositionOf(ShowCard("Hammock") + "/ItemName");
  const size_t buildings = World().GetAllBuildings().size();
  const auto& [material, needed] = *EconomyDatabase::Instance().GetEntry("Bench", 1)->m_ResourceCosts.begin();

  Touch(FingerTouch::eBegan, onCard);
  Pass(.4);
  Screenshot("late-materials");
  EXPECT_EQ(Screen::Read("VAR:MatsReq01"),
            std::to_string(Economy::Instance().GetResourceAmount(material)) + "/" + std::to_string(needed));
  Slide(onCard + Vector2(0, 100));
  EXPECT_FALSE(Tray().IsItemSelected());
  Slide(onCard + Vector2(600, 100));
  Touch(FingerTouch::eEnded, m_at);
  Pass(1);
  EXPECT_EQ(World().GetAllBuildings().size(), buildings);
  EXPECT_FALSE(Screen::Shows("ItemSelect_NULL"));

  for (int presses = 0; presses < 4; presses++) Press(ShowCard("Bench") + "/ItemImage");
  EXPECT_TRUE(WaitUntil([] { return Screen::Says(phrase("BuildMenuHint")); }));

  Touch(FingerTouch::eBegan, onCard);
  Pass(.4);
  Touch(FingerTouch::eEnded, onCard);
  ASSERT_TRUE(Screen::Shows("ItemSelect_NULL")) << "it fades out";
  Touch(FingerTouch::eBegan, onNextCard);
  EXPECT_FALSE(Screen::Shows("ItemSelect_NULL")) << "it jumped to the next card";
  Pass(.4);
  EXPECT_TRUE(Screen::Shows("ItemSelect_NULL"));
  Touch(FingerTouch::eEnded, m_at);
}

TEST_F(BuildMenu, TheBackKeyCancelsABuildingThatWasDroppedOnBadGround) {
  LoadVillage("LateGame");
  const Ref<Building> bench = DragCardTo("Bench", World().FindBuildingByID("Store")->GetPosition());
  ASSERT_TRUE(bench && bench->IsPlacedInInvalidLocation());
  PressBack();
  Pass(.5);
  EXPECT_FALSE(bench);
  EXPECT_FALSE(isPopupShown());
  PressBack();
  EXPECT_TRUE(WaitForPopup(Popup::Generic)) << "the next press asks whether to quit";
}

TEST_F(BuildMenu, ACardSpawnsWhatItShowsAndPathsReopenTheTray) {
  LoadVillage("LateGame");
  ShowCard("SandPath");
  Menu::GetFilteredBuildingData("StoreCategory1", false);  // as the prize wheel and the crates ask at any time
  const Ref<Building> path = PlaceBuilding("SandPath");
  ASSERT_TRUE(path && path->HasBeenPlaced());
  EXPECT_EQ(path->GetDatabaseID(), "SandPath");
  EXPECT_TRUE(Menu::IsOpen());
}

// A player who lays a street doesn't look at the list again.
TEST_F(BuildMenu, TheSameDragTakesTheSameDecorationOutAgainAndAgain) {
  LoadVillage("MidGame");
  Economy::Instance().SetResourceAmount("Stone", 10);
  ASSERT_FALSE(World().FindBuildingByID("StonePath")) << "the order used to change with the first copy";
  OpenBuildMenu();
  Vector3 ground = FindFreeGround({10, 4});
  for (const std::string id : {"StonePath", "DriftFence"}) {
    SCOPED_TRACE(id);
    const std::string image = ShowCard(id) + "/ItemImage";
    const Vector2 start = *Screen::PositionOf(image);
    for (int copies = 0; copies < 4; copies++) {
      Touch(FingerTouch::eBegan, start);
      Slide(start + Vector2(100, -90));
      Slide({Drawing::GetSize().x * .7f, start.y});
      const Ref<Building> taken = World().GetDraggingBuilding();
      ASSERT_TRUE(taken);
      EXPECT_EQ(taken->GetDatabaseID(), id);
      SlideTo(ground + Vector3(copies, 0, 0));
      Touch(FingerTouch::eEnded, m_at);
      Pass(1);
      ASSERT_TRUE(taken && taken->HasBeenPlaced() && Menu::IsOpen());
      EXPECT_LT(glm::distance(Screen::PositionOf(image).value_or(Vector2(0)), start), 1);
    }
    Drag({300, 300}, {300, 520});  // the fence is taken from a list that has been scrolled
    Pass(2);
    ground.z -= 1;
  }
  Screenshot("mid-street");
  ASSERT_EQ(TechTree::Instance().GetBuildingCount("TorchPost"), 10) << "no further torch is allowed";
  const std::string torch = ShowCard("TorchPost") + "/ItemImage";
  const Vector2 start = *Screen::PositionOf(torch);
  Drag(start, start + Vector2(600, 200));
  Pass(1);
  EXPECT_FALSE(World().GetDraggingBuilding());
  EXPECT_LT(glm::distance(*Screen::PositionOf(torch), start), 1) << "the next drag would take out something else";
  const Menu::BuildingIDs kept = Menu::GetCurrentCategoryData();
  Press(Menu::eTabBG2);
  EXPECT_NE(Menu::GetCurrentCategoryData(), kept) << "choosing a tab sorts the list anew";
}

TEST_F(BuildMenu, CardsAreSortedAndSayWhyTheyAreLocked) {
  LoadVillage("EarlyGame");
  const Ref<Building> store = World().FindBuildingByID("Store");
  OpenBuildMenu();
  Screenshot("early-build-menu");
  EXPECT_TRUE(std::ranges::is_sorted(Menu::GetCurrentCategoryData(), {}, Menu::GetBuildMenuOrder));
  EXPECT_FALSE(Offers("Lighthouse"));

  const auto reason = [&] {
    PressBack();
    return Screen::Read(ShowCard("Store") + "/UnlockLevel_Text");
  };
  EXPECT_EQ(reason(), phraseWith("UpgradeAtLevel", {"9"}));
  Screenshot("early-locked");
  ReachLevel(9);
  EXPECT_FALSE(Menu::IsOpen()) << "leaving the page closes the tray";
  EXPECT_LT(Screen::FindButton(Menu::eOpen)->x, 200);

  OpenBuildMenu();
  store->StartUpgrade();
  EXPECT_EQ(reason(), phrase("UpgradeInProgress"));
  Skip(24 * 3600);
  Settle();
  OpenBuildMenu();
  EXPECT_EQ(reason(), phrase("UpgradePending"));
}

TEST_F(BuildMenu, NoDescriptionReachesTheUpgradeButton) {
  constexpr float kGlyphMargin = 9;  // the transparent part of a glyph's rectangle, in scene units
  LoadVillage("MidGame");
  ReachLevel(19);
  Pass(30);  // until the story of that level has ended
  const std::string card = ShowCard("Loom");
  auto* description = dynamic_cast<SVGText*>(Screen::Find(card + "/VAR:ItemLocked"));
  SVGEntity* button = Screen::Find(card + "/Lozenge_Button");
  ASSERT_TRUE(description && button);
  for (int language = PlayerProfile::eEnglish; language < PlayerProfile::eNotSet; language++) {
    PlayerProfile::Instance().SetLangauge(PlayerProfile::Language(language));
    for (const Json::Member& building : ObjectDatabase::Instance().GetBuildings().Members()) {
      description->SetText(phrase(building.name.AsText() + "_Description"));
      EXPECT_LE(description->GetBounds().br.y - kGlyphMargin, button->GetBounds().tl.y) << description->GetText();
    }
  }
}

TEST_F(BuildMenu, WhatTheVillagersWishForComesFirst) {
  LoadVillage("EarlyGame");
  for (const char* wish : {"QuestFire3", "QuestWheel"}) ASSERT_TRUE(QuestManager::Instance().InjectQuest(wish));
  OpenBuildMenu();
  Screenshot("early-wishes");
  for (const char* id : {"CampFire", "PrizeWheel"}) {
    EXPECT_TRUE(Menu::IsItemRequested(id));
    EXPECT_LT(Menu::GetBuildMenuOrder(id), 0) << id;
  }
}

TEST_F(BuildMenu, TheTutorialLimitsCardsAndButtons) {
  LoadVillage("LateGame");
  Tray().SetItemWhitelist({"Store"});
  Tray().WhitelistMeunAction(Menu::eOpen);
  OpenBuildMenu();
  EXPECT_EQ(Menu::GetCurrentCategoryData(), Menu::BuildingIDs{"Store"});
  Press("OpenCloseButton");
  EXPECT_TRUE(Menu::IsOpen());

  Tray().ClearItemWhitelist();
  Tray().ClearMenuActionWhitelist();
  Press("OpenCloseButton");
  EXPECT_FALSE(Menu::IsOpen());
  Pass(.5);
  EXPECT_FALSE(Tray().HitTest({-700, 0})) << "the closed tray covers nothing";
  OpenBuildMenu();
  Screenshot("late-build-menu");
  EXPECT_TRUE(Offers("Workshop"));
}

TEST_F(BuildMenu, TheMouseZoomsAndTurnsTheIslandOnlyBesideTheTray) {
  OpenBuildMenu();
  const auto movesIsland = [&](Vector2 from) {
    const float zoom = Eye().GetZoomRatio(), bearing = Eye().GetViewBearing();
    Input::MoveMouse(from);
    Input::TurnWheel(2);
    Pass(1);
    const bool zooms = std::abs(Eye().GetZoomRatio() - zoom) > .01f;
    Input::PressMouse(1, true);
    Pass(.1);
    Input::MoveMouse(from + Vector2(100, 0));
    Pass(.1);
    Input::PressMouse(1, false);
    Pass(.1);
    const bool turns = std::abs(Eye().GetViewBearing() - bearing) > 1;
    EXPECT_EQ(zooms, turns);
    return zooms || turns;
  };
  EXPECT_FALSE(movesIsland(*Screen::FindButton(Menu::eTabBG2)));
  EXPECT_FALSE(movesIsland({Screen::PositionOf("BuildMenuBackground")->x, 32})) << "the frame";
  EXPECT_TRUE(movesIsland({900, 360}));
}

TEST_F(BuildMenu, AHintOpensTheTrayAtAPulsingCard) {
  LoadVillage("LateGame");
  SVGEntity* wallet = Screen::Find("Wallet_Null");
  TechTree::Instance().ShowBuildingSourcePopup("Fountain", 1);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonTwo);
  EXPECT_FALSE(WaitUntil([&] { return isPopupShown() && wallet->IsShown(); }, 1)) << "it showed behind the popup";
  ASSERT_TRUE(Menu::IsOpen());
  EXPECT_TRUE(Screen::Says(phrase("Fountain")));
  SVGEntity* image = Screen::Find(ShowCard("Fountain") + "/ItemImage");
  const float scale = image->GetScale().x;
  Pass(.3);
  EXPECT_NE(image->GetScale().x, scale);
}

TEST_F(BuildMenu, TheClosedTrayStaysOutOfSightWhenTheHudComesBack) {
  OpenFromBell(Page::Settings);
  PressBack();
  EXPECT_FALSE(WaitUntil([] { return Screen::Shows("BuildMenuBackground"); }, 2));
  EXPECT_TRUE(isOnPage(Page::HUD));
}

}  // namespace
