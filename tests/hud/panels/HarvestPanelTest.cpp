/*
 * Plays the harvest panel by pressing its buttons, then checks the screen, the wallet and the
 * number of free villagers. The fixture starts from nine free villagers, and the counts expected
 * at the forest, the stream and the field rest on that. Choosing a crew binds nobody; only an
 * accepted eHarvest does. The two boat house tests load a later village over the first.
 */
#include "Kiv/SVG/text/DictionaryManager.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "play/PanelPlayer.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingBoat.h"

namespace {

using Panel = MenuLayerHUDHarvest;

class HarvestPanel : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    // A fatal failure in SetUp keeps the test body from running, so a changed village stops here
    // and not at a later count.
    ASSERT_EQ(FreeVillagers(), 9);
  }
};

TEST_F(HarvestPanel, SendsOneOrFiveButNoMoreThanAreFree) {
  const Ref<Building> forest = OpenHarvestPanel("Forest", "Wood");
  Screenshot("harvest-none");
  Press(Panel::eHarvest);
  EXPECT_EQ(FreeVillagers(), 9) << "nobody is chosen yet";
  Press(Panel::eFive);
  EXPECT_EQ(Screen::Read("Reward_Count"), "+10");
  EXPECT_FALSE(Screen::Shows("Equip_Well"));
  Screenshot("harvest-five");
  Press(Panel::eHarvest);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(forest->WorkersAllocated(), 5);
  EXPECT_FALSE(World().GetSelectedBuilding());

  const Ref<Building> stream = OpenHarvestPanel("Stream", "Water");
  // Four are left after the forest took five. Adding five to the one chosen would make six, so the
  // second press changes nothing: 9 - 5 - 1 = 3.
  Press(Panel::eOne);
  Press(Panel::eFive);
  EXPECT_EQ(findLayer<Panel>()->GetPeopleSelected(), 1) << "only four are free";
  Press(Panel::eHarvest);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(stream->WorkersAllocated(), 1);
  EXPECT_EQ(FreeVillagers(), 3);
}

TEST_F(HarvestPanel, LeavingOrLackingTheToolStartsNothing) {
  Wallet().SetResourceAmount("Axe", 0);
  OpenHarvestPanel("Forest", "Wood");
  Press(Panel::eTwo);
  Press(Panel::eHarvest);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_EQ(Screen::Read("Var:Title"), phrase("Harvest_MissingRequirement_Title"));
  Answer(0);
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  OpenHarvestPanel("Stream", "Water");
  // The two chosen at the forest must not carry over to this panel.
  EXPECT_EQ(findLayer<Panel>()->GetPeopleSelected(), 0);
  Press(Panel::eTwo);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(FreeVillagers(), 9);
}

TEST_F(HarvestPanel, AFieldCostsWaterForTheChosenCrew) {
  Wallet().SetResourceAmount("Water", 3);
  // Worked out before the exchange changes the balance. A crew of two needs 4 water and 3 are in
  // stock, so exactly 1 is bought.
  const int pearlsAfter = Wallet().Premium() - Wallet().GetPremiumCostForResource("Water", 1);
  const Ref<Building> field = OpenHarvestPanel("SunnyField", "Corn");
  EXPECT_FALSE(Screen::Shows("Consumable"));
  Press(Panel::eTwo);
  EXPECT_EQ(Screen::Read("Consumable_Count"), "3/4");
  Screenshot("harvest-water");
  Press(Panel::eConsumable);
  Answer(0);

  Press(Panel::eHarvest);
  ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  Press(MenuLayerExchangePopup::eExchange);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(field->WorkersAllocated(), 2);
  EXPECT_EQ(Stock("Water"), 0);
  EXPECT_EQ(Wallet().Premium(), pearlsAfter);
}

TEST_F(HarvestPanel, ATapOnTheFishingBoatSelectsTheSpotBelowIt) {
  const Ref<Building> spot = SendCrew("FishingSpot1", "Fish", 5);
  const FishingBoat& boat = *FishingBoat::GetInstance();
  ASSERT_TRUE(WaitUntil([&] { return boat.GetState() == FishingBoat::eAtFishingSpot; }, 120));
  LookAt(boat.GetObject().GetPosition());
  Tap(OnScreen(boat.GetObject().GetPosition()));
  EXPECT_EQ(World().GetSelectedBuilding(), spot);
}

TEST_F(HarvestPanel, AnExpeditionTakesItsCargoAndTheCrewOfTheChosenSlot) {
  LoadIdleVillage("MidGame");
  FinishExpedition();
  const int villagers = FreeVillagers();
  // A copy, so the amounts can still be compared once the expedition has started. Each stock is
  // set to its cost plus one, which must leave 1.
  const ResourceBundle cargo = BoatHouse::Instance()->GetExpeditionData()->m_Data->m_Costs;
  for (const auto& [id, amount] : cargo.m_Resources) Wallet().SetResourceAmount(id, amount + 1);
  OpenHarvestPanel("BoatHouse", "Expedition");
  Press(Panel::eFive);
  EXPECT_TRUE(Screen::Shows("Item02_Frame"));
  EXPECT_FALSE(Screen::Shows("Item03_Frame"));
  Screenshot("harvest-expedition");

  Press(Panel::eHarvest);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(BoatHouse::Instance()->GetExpeditionData()->m_ExpeditionDurationSeconds, 3600);
  // Here eFive picks a slot, not a number of people: the crew is six.
  EXPECT_EQ(FreeVillagers(), villagers - 6);
  for (const auto& [id, amount] : cargo.m_Resources) EXPECT_EQ(Stock(id), 1) << id;
}

TEST_F(HarvestPanel, TheButtonSaysWhyNobodyCanBeSent) {
  LoadIdleVillage("MidGame");
  FinishExpedition();
  constexpr struct {
    int free;
    const char *expedition, *harvest;
  } kCases[] = {{6, "NoPeopleSelected", "NoPeopleSelected"},
                {2, "NoPeopleSelected", "NoPeopleSelected"},
                {1, "NotEnoughAvailablePeople", "NoPeopleSelected"},  // the smallest crew of the boat is two
                {0, "NotEnoughAvailablePeople", "NoPeopleAvailable"}};
  for (const auto& [free, expedition, harvest] : kCases) {
    // Nobody is freed between the rows, so free has to fall from row to row: going from 6 to 2
    // binds four more.
    World().GetPeopleManager().AllocatePeople(FreeVillagers() - free, World().FindBuildingByID("Store"),
                                              PeopleManager::Person::eRepair);
    // Naming std::tuple once gives the list its element type; the braced second entry is converted
    // to it.
    for (const auto& [building, option, label] :
         {std::tuple("BoatHouse", "Expedition", expedition), {"Forest", "Wood", harvest}}) {
      OpenHarvestPanel(building, option);
      EXPECT_EQ(FreeVillagers(), free);
      EXPECT_EQ(Screen::Read("Harvest"), phrase(label)) << free << " are free at " << building;
      Screenshot(numbered("harvest-free-#-", free) + building);
      PressBack();
      ASSERT_TRUE(WaitForPage(Page::HUD));
    }
  }
}

}  // namespace
