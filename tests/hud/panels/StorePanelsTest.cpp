/*
 * Compares what the store house, the tool shed and the recycle popup show with the amounts that
 * Economy holds. StorePanels loads the EarlyGame village, while ToolShedPanel keeps the one that
 * Player starts with. A test that relies on certain cells sets the stock before it opens the page,
 * because the amounts decide which goods are listed and in what order.
 */
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/widgets/Amounts.h"
#include "play/Player.h"
#include "screens/popups/MenuLayerRecyclePopup.h"
#include "world/Building.h"

namespace {

using Panel = MenuLayerHUDStoreHouse;

class StorePanels : public Player {
 protected:
  void SetUp() override {
    Player::SetUp();
    LoadVillage("EarlyGame");
  }
  // Tools keep their amounts. Everything else drops to zero first, so that only the listed goods
  // fill the cells.
  static void StockOnly(std::initializer_list<std::pair<const char*, int>> stock) {
    for (const std::string& id : Economy::Instance().GetAllResourceIDs())
      if (!SettingsDatabase::Instance().IsItemATool(id)) Economy::Instance().SetResourceAmount(id, 0);
    for (const auto& [id, amount] : stock) Economy::Instance().SetResourceAmount(id, amount);
  }
  void OpenStore() {
    TapBuilding("Store");
    ASSERT_TRUE(WaitForPage(Page::StoreHouse));
    ASSERT_TRUE(WaitUntil([] { return Store().IsFullyOpen(); }));
  }
  static Panel& Store() { return *findLayer<Panel>(); }
};

TEST_F(StorePanels, DiscardsTheChosenAmount) {
  StockOnly({{"Wood", 10}, {"Rope", 9}, {"Grass", 2}, {"Plank", 1}});
  // Grass comes first although only 2 are owned. The others follow by falling amount: 10, 9, 1.
  Panel::SetSortToTop("Grass");
  OpenStore();
  EXPECT_EQ(Panel::GetReourcesStored(), (std::vector<std::string>{"Grass", "Wood", "Rope", "Plank"}));
  EXPECT_FALSE(Screen::Shows("Row1/Item1"));

  Press("Row0/Item1");
  ASSERT_TRUE(WaitUntil([] { return Store().IsShowingRecyclePopout(); }));
  // The finger stays down across both waits. The first step makes the count 2, and the repeats
  // then stop at the 10 that are owned.
  Touch(FingerTouch::eBegan, *Screen::PositionOf("ButtonPlus_NULL"));
  Pass(.4);
  EXPECT_EQ(Screen::Read("ItemCount"), "2");
  Pass(2);
  Touch(FingerTouch::eEnded, m_at);
  EXPECT_EQ(Screen::Read("ItemCount"), "10") << "a held button repeats up to what is owned";
  for (int i = 0; i < 2; i++) Press("ButtonMinus_NULL");
  Screenshot("store-discard");

  // Two steps back from 10 make 8, so 2 of the 10 wood remain. Rope with its 9 now outranks wood
  // and moves up into the second cell.
  Press(Panel::eRecycleConfirm);
  Pass(.5);
  EXPECT_EQ(Economy::Instance().GetResourceAmount("Wood"), 2);
  EXPECT_EQ(Screen::Read("Row0/Item1/Item0_Count"), "9");
  EXPECT_FALSE(Screen::FindButton(Panel::eRecycleConfirm));
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // Leaving the page must also drop the selection that the tap on the building made.
  EXPECT_FALSE(World().GetSelectedBuilding());
}

TEST_F(StorePanels, OnlyATapOnAVisibleCellOpensThePopoutAndItDoesNotOutliveThePage) {
  // One of everything, tools included, makes the list long enough to scroll.
  for (const std::string& id : Economy::Instance().GetAllResourceIDs()) Economy::Instance().SetResourceAmount(id, 1);
  OpenStore();
  Screenshot("store");
  // A touch that starts on a cell but moves to another is a scroll and must not count as a tap.
  DragEntity("Row2/Item1", "Row1/Item1");
  Pass(2);
  EXPECT_FALSE(Store().IsShowingRecyclePopout());
  Press("InventorySpace");  // a row that is scrolled out of the list lies beneath it
  Pass(.5);
  EXPECT_FALSE(Store().IsShowingRecyclePopout());

  // With only the exit allowed, a tap on a cell must do nothing.
  Store().WhitelistMenuAction(Panel::eExit);
  Press("Row2/Item0");
  Pass(.5);
  EXPECT_FALSE(Store().IsShowingRecyclePopout());
  Store().ClearMenuActionWhitelist();
  // The same tap is now allowed. The back key follows at once, so the popout has to go together
  // with the page.
  Press("Row2/Item0");
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // The building must not be selected any more when OpenStore taps it again.
  World().CancelCurrentSelection();
  OpenStore();
  EXPECT_FALSE(Screen::FindButton(Panel::eRecycleConfirm));
}

TEST_F(StorePanels, AnUpgradeCollectedWhileThePanelIsOpenShowsAtOnce) {
  const Ref<Building> store = World().FindBuildingByID("Store");
  store->StartUpgrade();
  OpenStore();
  const Economy& economy = Economy::Instance();
  const int capacity = economy.GetStoreCapacity();
  // The upgrade finishes during the skipped day, and Harvest then collects it while the page stays
  // open.
  Skip(86400);
  ASSERT_TRUE(store->Harvest());
  Pass(.1);
  EXPECT_GT(economy.GetStoreCapacity(), capacity);
  EXPECT_EQ(Screen::Read("InventorySpace"), writeAmountOf(economy.GetStoreUsed(), economy.GetStoreCapacity()));
}

// The fifth row is unlocked and the seventh still waits for level 9, so the loaded village has to
// be at a level from 5 to 8.
TEST_F(StorePanels, TheToolShedNamesThePlayerLevelThatAToolStillNeeds) {
  TapBuilding("ToolShed");
  ASSERT_TRUE(WaitForPage(Page::ToolShed));
  EXPECT_TRUE(Screen::Shows("Row4/VAR:ToolTitle")) << "a pickaxe can be made from level 5 on";
  EXPECT_EQ(Screen::Read("Row6/VAR:ToolBlurb"), phraseWith("ResourceSourceLevelUp", {"9"})) << "a scythe";
}

class ToolShedPanel : public Player {};

TEST_F(ToolShedPanel, ShowsAToolsNameOrWhenItUnlocksAndLeavesTheStoreListingStock) {
  TapBuilding("ToolShed");
  ASSERT_TRUE(WaitForPage(Page::ToolShed));
  Screenshot("toolshed");
  // A row shows either the title or the blurb. The first tool is available from the start, and the
  // seventh is still locked.
  EXPECT_TRUE(Screen::Shows("Row0/VAR:ToolTitle"));
  EXPECT_FALSE(Screen::Shows("Row0/VAR:ToolBlurb"));
  EXPECT_TRUE(Screen::Shows("Row6/VAR:ToolBlurb"));
  EXPECT_FALSE(Screen::Shows("Row6/VAR:ToolTitle"));
  Press(MenuLayerHUDToolShed::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  TapBuilding("ToolShed");
  ASSERT_TRUE(WaitForPage(Page::ToolShed));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // The tool shed is selected and was the last panel shown, yet the page must list the stock and
  // not the tools.
  World().SelectBuilding(World().FindBuildingByID("ToolShed"), false);
  startPage(Page::StoreHouse);  // as a declined repair does, without setting the mode
  ASSERT_TRUE(WaitForPage(Page::StoreHouse));
  EXPECT_TRUE(Screen::Shows("InventorySpace"));
}

TEST_F(StorePanels, TheRecyclePopupStaysWithinTheStackAndRefreshesTheStore) {
  using Recycle = MenuLayerRecyclePopup;
  StockOnly({{"Wood", 3}});
  OpenStore();
  // The resource is set before the popup appears, because the popup works on that stack.
  const auto show = [&] {
    findLayer<Recycle>()->SetInventoryResource("Wood");
    showPopup(Popup::Recycle);
    ASSERT_TRUE(WaitForPopup(Popup::Recycle));
  };
  show();
  Press(Recycle::eExit);
  ASSERT_TRUE(WaitForPage(Page::StoreHouse));

  show();
  // From any start between 1 and 3, the three plus presses reach 3 and stop there, and the last
  // minus makes 2. Recycling those leaves the single piece that the store shows afterwards.
  for (const int code : {Recycle::eMinus, Recycle::ePlus, Recycle::ePlus, Recycle::ePlus, Recycle::eMinus}) Press(code);
  Screenshot("recycle");
  EXPECT_EQ(Screen::Read("ItemCount"), "2 / 3");
  Press(Recycle::eRecycle);
  ASSERT_TRUE(WaitForPage(Page::StoreHouse));
  EXPECT_EQ(Screen::Read("Row0/Item0/Item0_Count"), "1");
}

}  // namespace
