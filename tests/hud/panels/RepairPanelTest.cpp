/*
 * Damages buildings and checks when the repair panel is offered, what it says and which page
 * follows. A tap on a damaged building brings the repair first; at the workshop, dismissing it
 * leads on to crafting. The counts start from nine free villagers and fall with each one bound to
 * a harvest, a recipe or a repair.
 */
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/PeopleManager.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "hud/panels/MenuLayerHUDRepair.h"
#include "play/PanelPlayer.h"

namespace {

using Panel = MenuLayerHUDRepair;

class RepairPanel : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    m_workshop = World().FindBuildingByID("Workshop");
  }
  // share is a part of the full hit points: .7 leaves an intact workshop with 30 percent, 1
  // destroys it.
  void DamageAndTap(float share) {
    m_workshop->ApplyDamage(m_workshop->GetMaxHP() * share);
    TapBuilding(m_workshop);
    ASSERT_TRUE(WaitForPage(Page::Repair));
  }

  Ref<Building> m_workshop;
};

TEST_F(RepairPanel, DismissingLeadsOnToTheWorkshopAndIsRespectedForAWhile) {
  DamageAndTap(.7f);
  EXPECT_TRUE(Screen::Shows("DamagedTaskPenalty"));
  EXPECT_EQ(Screen::Read("PeopleCount"), "9/1");
  Screenshot("repair");
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  EXPECT_FALSE(m_workshop->IsBeingRepaired());
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  TapBuilding(m_workshop);
  EXPECT_TRUE(WaitForPage(Page::Crafting)) << "the repair is not offered again within three minutes";
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // An hour back puts the remembered dismissal in the future. It must not hold the offer back
  // until the clock has caught up.
  Skip(-3600);
  TapBuilding(m_workshop);
  EXPECT_TRUE(WaitForPage(Page::Repair)) << "the device clock was set back";
}

TEST_F(RepairPanel, ConfirmingStartsTheRepairAndDoesNotReturnToAnotherBuildingsPanel) {
  OpenWorkshop("Kitchen");
  DamageAndTap(1);
  EXPECT_EQ(Screen::Read("RepairDescription"), phrase("RepairDescriptionDestroyed"));
  EXPECT_FALSE(Screen::Shows("DamagedTaskPenalty"));
  Screenshot("repair-destroyed");
  Press(Panel::eStartRepair);
  // The kitchen was opened before, and confirming must not lead back there.
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(m_workshop->IsBeingRepaired());
  EXPECT_EQ(FreeVillagers(), 8);
}

TEST_F(RepairPanel, ATapWithoutAFreeVillagerIsForgotten) {
  PeopleManager& roster = World().GetPeopleManager();
  const auto busy = roster.AllocatePeople(9, World().FindBuildingByID("Stream"), PeopleManager::Person::eHarvesting);
  DamageAndTap(.7f);
  EXPECT_EQ(Screen::Read("Label"), phrase("NoPeopleAvailable"));
  Screenshot("repair-nobody");
  Press(Panel::eStartRepair);
  roster.DeAllocatePeople(busy);
  // Gives the panel time to notice the freed villagers. It offers the repair anew, but the earlier
  // press must not start it.
  Pass(.5);
  EXPECT_EQ(Screen::Read("Label"), phrase("StartRepair"));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(m_workshop->IsBeingRepaired());
}

// Otherwise nobody could ever repair the village again.
TEST_F(RepairPanel, VillagersCanBeFreedFromDestroyedBuildings) {
  OpenWorkshop();
  DragRecipeToQueue("MakeRope");
  Press(MenuLayerHUDCrafting::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  const Ref<Building> field = SendCrew("SunnyField", "Corn", 5);
  SendCrew("Forest", "Wood", 3);
  ASSERT_EQ(FreeVillagers(), 0);
  // The rope is finished but not collected, so its maker stays bound: 1 + 5 + 3 = 9.
  ASSERT_TRUE(WaitUntil([&] { return m_workshop->HasHarvestAction(); }, 120));
  field->ApplyDamage(field->GetMaxHP());

  DamageAndTap(1);
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  ASSERT_EQ(FreeVillagers(), 0);
  // Collecting still works in the destroyed workshop and frees the one villager that the repair
  // needs.
  Press(MenuLayerHUDCrafting::eQueue0);
  EXPECT_TRUE(WaitUntil([] { return FreeVillagers() == 1; }));
  DragRecipeToQueue("MakeRope");  // a destroyed workshop offers its repair instead
  ASSERT_TRUE(WaitForPage(Page::Repair));
  Press(Panel::eStartRepair);
  ASSERT_TRUE(WaitForPage(Page::Crafting));
  ASSERT_EQ(FreeVillagers(), 0);
  Press(MenuLayerHUDCrafting::eExit);

  TapBuilding(field);
  ASSERT_TRUE(WaitForPage(Page::Repair));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  PressContextButton("CancelHarvest");
  // Only the field's crew returns; three are still in the forest and one repairs the workshop.
  EXPECT_TRUE(WaitUntil([] { return FreeVillagers() == 5; }));
}

}  // namespace
