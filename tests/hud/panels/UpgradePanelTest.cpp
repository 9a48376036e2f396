/*
 * Takes a building through its upgrade panel and checks the price, the confirmation, the ways out,
 * and what the HUD and the camera do meanwhile. The fixture makes the next level of the Store
 * affordable and keeps its price in m_cost, with which the tests compare Economy. The last test
 * loads a later village instead and uses neither m_store nor m_cost.
 */
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "engine/drawing/Drawing.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/MenuPlayer.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "world/Building.h"

namespace {

using Panel = MenuLayerHUDUpgrade;

class UpgradePanel : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    LoadVillage("EarlyGame");
    m_store = World().FindBuildingByID("Store");
    // The next level has a required player level, which must be reached before the upgrade can be
    // confirmed.
    ReachLevel(m_store->GetEconomyDataForLevel(m_store->GetLevel() + 1)->m_PreReqLevel);
    m_cost = ResourceBundle(*m_store->GetEconomyDataForLevel(m_store->GetLevel() + 1), false);
    // The coins match the price exactly and so must end at zero. One spare piece of each resource
    // shows that only the price is taken and not the whole stock.
    Economy::Instance().SetCoins(m_cost.m_Coins);
    for (const auto& [id, amount] : m_cost.m_Resources) Economy::Instance().SetResourceAmount(id, amount + 1);
  }

  Ref<Building> m_store;
  ResourceBundle m_cost;
};

TEST_F(UpgradePanel, ShowsTheCostAndTakesItOnConfirm) {
  OpenUpgradePanel("Store");
  Screenshot("upgrade");
  const auto& [item, needed] = *m_cost.m_Resources.begin();
  EXPECT_EQ(Screen::Read("Item0_Count"), std::to_string(needed + 1) + " / " + std::to_string(needed));
  // The stock changes while the panel is open, and the count must follow. This second spare piece
  // is why 2 are left after the upgrade.
  Economy::Instance().ModifyResourceAmount(item, 1, false);
  Pass(.1);
  EXPECT_EQ(Screen::Read("Item0_Count"), std::to_string(needed + 2) + " / " + std::to_string(needed));

  // Looking up where an ingredient comes from must lead back to the panel without ending the
  // upgrade.
  Press(Panel::eIngredient0);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("upgrade-source");
  Press(MenuLayerGenericPopup::eButtonOne);
  ASSERT_TRUE(WaitForPage(Page::Upgrade));

  Press(Panel::eUpgrade);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(m_store->GetBuildState(), Building::eBuildState_Upgrading);
  EXPECT_EQ(Economy::Instance().Coins(), 0);
  EXPECT_EQ(Economy::Instance().GetResourceAmount(item), 2);
}

TEST_F(UpgradePanel, KeepsTouchesFromTheIslandAndObeysTheWhitelist) {
  OpenUpgradePanel("Store");
  // This is a picture and not a button, so the tap lands on the panel itself. The Store must stay
  // selected.
  Press("Future_Image");
  EXPECT_EQ(World().GetSelectedBuilding(), m_store) << "the tap went through the panel";

  // Exit is not on the whitelist, so the press must neither close the page nor leave a menu event
  // waiting.
  findLayer<Panel>()->WhitelistMenuAction(Panel::eDummy);
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::Upgrade));
  EXPECT_EQ(peekMenuEvent(), 0);

  findLayer<Panel>()->ClearMenuActionWhitelist();
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(MenuLayerHUDBuildMenu::IsOpen()) << "the player comes back to the cards";
  EXPECT_EQ(m_store->GetBuildState(), Building::eBuildState_Idle);
  EXPECT_EQ(Economy::Instance().Coins(), m_cost.m_Coins);
}

TEST_F(UpgradePanel, TheStarStaysHiddenWhileThePanelAndTheTrayChangePlaces) {
  SVGEntity* star = Screen::Find("XP_Null");
  const auto showsStar = [&] { return star->IsShown(); };
  Press(ShowCard("Store") + "/UpgradeButton_NULL");
  // Here the timeout is the wanted result: the star must not appear at any step of the wait, even
  // briefly. Only after the tray has closed too may it come back.
  EXPECT_FALSE(WaitUntil(showsStar, 2));
  ASSERT_TRUE(isOnPage(Page::Upgrade));
  PressBack();
  EXPECT_FALSE(WaitUntil(showsStar, 2));
  ASSERT_TRUE(MenuLayerHUDBuildMenu::IsOpen());
  PressBack();
  EXPECT_TRUE(WaitUntil(showsStar));
}

TEST_F(UpgradePanel, LeavesItsBuildingInView) {
  LoadVillage("MidGame");
  ReachLevel(19);
  for (const char* id : {"HenHouse", "Loom"}) {
    OpenUpgradePanel(id);
    Pass(5);
    // The building has to end up in the right 35 percent of the screen.
    EXPECT_GT(OnScreen(World().FindBuildingByID(id)->GetPosition()).x, .65f * Drawing::GetSize().x) << id;
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

}  // namespace
