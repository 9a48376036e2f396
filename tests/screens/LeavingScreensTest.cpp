#include <algorithm>

#include "economy/Economy.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "play/PanelPlayer.h"
#include "play/VisibleTargets.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/PopupData.h"

namespace {

// A village with a finished job, whose bubble must show whenever the player is back on the island.
class LeavingScreens : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    m_finished = World().FindBuildingByID("Well");
    m_finished->StartUpgrade();
    Skip(24 * 3600);
    ASSERT_TRUE(m_finished->HasHarvestAction());
    Settle();
  }
  void ExpectIsland() {
    ASSERT_TRUE(WaitForPage(Page::HUD));
    LookAt(m_finished->GetPosition());
    EXPECT_TRUE(VisibleTargets::HasBubble(*m_finished));
  }

  Ref<Building> m_finished;
};

TEST_F(LeavingScreens, ShowsFinishedWorkAgain) {
  constexpr struct {
    const char *building, *page;
    int exit;
  } kPanels[] = {{"CampFire", Page::Quests, MenuLayerHUDQuestBoard::eExit},
                 {"Workshop", Page::Crafting, MenuLayerHUDCrafting::eExit},
                 {"Store", Page::StoreHouse, MenuLayerHUDStoreHouse::eExit},
                 {"Shelter1", Page::CampStatus, MenuLayerHUDCampStatus::eExit},
                 {"Stream", Page::Harvest, MenuLayerHUDHarvest::eExit}};
  for (const auto& [building, page, exit] : kPanels)
    for (const bool usesBackKey : {false, true}) {
      SCOPED_TRACE(std::string(page) + (usesBackKey ? ", left with the back key" : ", left with its own button"));
      TapBuilding(building);
      ASSERT_TRUE(WaitForPage(page));
      Pass(1);
      if (usesBackKey)
        PressBack();
      else
        Press(exit);
      ExpectIsland();
    }
}

TEST_F(LeavingScreens, ShowsFinishedWorkAgainAfterALevelUpOrANoticeEndedTheVisit) {
  OpenWorkshop();
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(8));  // has no story, which would deselect as well
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Press(MenuLayerHUDLevelUp::eClose);
  Pass(2);
  Settle();
  ExpectIsland();

  Economy::Instance().SetPremium(0);
  OpenWorkshop()->PurchaseCraftingSlot();
  Answer(1);  // leads to the pearl shop, which is closed
  Answer(0);
  ExpectIsland();
}

TEST_F(LeavingScreens, ASelectedBuildingWithNothingToOfferHidesNoFinishedWork) {
  const Ref<Building> wreck = World().FindBuildingByID("Wreck");
  const auto toWreck = [&](const Ref<Building>& tree) {
    return glm::distance(tree->GetPosition(), wreck->GetPosition());
  };
  const GameWorld::Buildings trees = World().GetAllBuildingsOfType("BTree_1x1");
  m_finished = *std::ranges::min_element(trees, {}, toWreck);
  TapBuilding(m_finished);
  PressContextButton("Remove");
  Skip(24 * 3600);
  Settle();
  TapBuilding(wreck);
  Pass(2);
  EXPECT_EQ(World().GetSelectedBuilding(), wreck);
  EXPECT_TRUE(VisibleTargets::HasBubble(*m_finished));
}

// The left-over press would answer the next popup, or lie in the mailbox and keep the wishes' badge from being tapped.
TEST_F(LeavingScreens, APressThatCameTooLateIsForgotten) {
  const auto pressQuickly = [&](int code) {
    const Vector2 button = Screen::FindButton(code).value();
    Touch(FingerTouch::eBegan, button);
    Touch(FingerTouch::eEnded, button);
  };
  queueNotice("", "StoreFull");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  pressQuickly(MenuLayerGenericPopup::eButtonOne);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(peekMenuEvent(), 0);

  TapBuilding("CampFire");
  ASSERT_TRUE(WaitForPage(Page::Quests));
  pressQuickly(MenuLayerHUDQuestBoard::eExit);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(peekMenuEvent(), 0);

  TapBuilding("ATree_1x1");
  ASSERT_TRUE(WaitUntil([] { return HasContextButton("Remove"); }));
  const Vector2 remove = Screen::FindButton(MenuLayerHUDContext::eOption0).value();
  for (int taps = 0; taps < 4; taps++) Tap(remove);
  Pass(1);
  EXPECT_EQ(peekMenuEvent(), 0);
}

}  // namespace
