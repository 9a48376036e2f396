#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "economy/TechTree.h"
#include "hud/MenuLayerHUD.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/PanelPlayer.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "world/Building.h"

namespace {

using Grid = MenuLayerGetPeople;

class GetPeople : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    m_shelter = World().FindBuildingByID("Shelter1");
  }
  void Open() {
    TapBuilding(m_shelter);
    ASSERT_TRUE(WaitForPage(Page::CampStatus));
    Press(MenuLayerHUDCampStatus::eAddSettler);
    ASSERT_TRUE(WaitForPage(Page::GetPeople));
  }
  // Pays for the next level of the shelter with coins and materials, and comes back to this page with 1000 pearls.
  void ImproveShelter() {
    const ResourceBundle cost(*m_shelter->GetEconomyDataForLevel(m_shelter->GetLevel() + 1), false);
    Wallet().SetCoins(cost.m_Coins);
    for (const auto& [id, amount] : cost.m_Resources) Wallet().SetResourceAmount(id, amount);
    OpenUpgradePanel("Shelter1");
    Press(MenuLayerHUDUpgrade::eUpgrade);
    ASSERT_TRUE(WaitForPage(Page::HUD));
    ASSERT_EQ(m_shelter->GetBuildState(), Building::eBuildState_Upgrading);
    Wallet().SetPremium(1000);
    Press(MenuLayerHUD::ePeople);
    ASSERT_TRUE(WaitForPage(Page::GetPeople));
  }
  static PeopleManager& People() { return World().GetPeopleManager(); }

  Ref<Building> m_shelter;
};

using CampWithoutShelter = MenuPlayer;

TEST_F(GetPeople, SellsVillagersAtTheirPriceAndNeverBeyondTheCap) {
  m_shelter->SetLevel(3);
  Wallet().SetCoins(100000);
  Open();
  Screenshot("getpeople");
  const int first = People().GetPopulationCount(), cap = People().GetPopCap();
  int price = 0;
  for (int count = first; count < cap; count++) price += SettingsDatabase::Instance().GetNewPersonCost(count);

  Press(Grid::ePeople + first);
  Answer(1);
  EXPECT_EQ(People().GetPopulationCount(), first + 1);
  for (int i = 0; i < 20; i++) Press(Grid::eBuy);
  Pass(1);
  Screenshot("getpeople-full");
  EXPECT_EQ(People().GetPopulationCount(), cap);
  EXPECT_EQ(Wallet().Coins(), 100000 - price);
  EXPECT_TRUE(People().GetAllPeople().back()->m_RevealedOnShelterMenu);
  EXPECT_FALSE(Screen::Shows("BuyCamper_Price"));

  Press(Grid::ePeople + first);
  ASSERT_TRUE(WaitForPopup(Popup::CharacterName));
  PressBack();
  Press(Grid::eExit);
  ASSERT_TRUE(WaitForPage(Page::CampStatus));
  EXPECT_EQ(findLayer<MenuLayerHUDCampStatus>()->GetCurrentTab(), MenuLayerHUDCampStatus::ePeople);
}

TEST_F(GetPeople, WithoutCoinsAVillagerIsBoughtThroughTheExchangePopup) {
  m_shelter->SetLevel(3);
  Wallet().SetCoins(0);
  Wallet().SetPremium(1000);
  Open();
  const int population = People().GetPopulationCount();
  for (const int answer : {MenuLayerExchangePopup::eExit, MenuLayerExchangePopup::eExchange}) {
    EXPECT_EQ(People().GetPopulationCount(), population);
    Press(Grid::eBuy);
    ASSERT_TRUE(WaitForPopup(Popup::Exchange));
    Press(answer);
    ASSERT_TRUE(WaitForPage(Page::GetPeople));
  }
  EXPECT_EQ(People().GetPopulationCount(), population + 1);
  EXPECT_EQ(Wallet().Premium(),
            1000 - Wallet().CoinsToPremium(SettingsDatabase::Instance().GetNewPersonCost(population)));
}

TEST_F(GetPeople, ALevelThatIsBeingBuiltIsNotPaidForAgain) {
  ReachLevel(16);  // enough for three levels of the shelter
  const auto tapPadlock = [this] { Press(Grid::ePeople + 34); };
  const auto expectFinished = [&](const char* when, int pearlsPaid) {
    Pass(.5);
    EXPECT_EQ(Wallet().Premium(), 1000 - pearlsPaid) << when;
    EXPECT_EQ(m_shelter->GetBuildState(), Building::eBuildState_Idle) << when;
    EXPECT_EQ(m_shelter->GetLevel(), m_shelter->GetBuildTargetLevel()) << when;
    EXPECT_EQ(Screen::Read("Var:Capacity"), std::to_string(m_shelter->GetPopCap())) << when;
    EXPECT_EQ(FreeVillagers(), People().GetPopulationCount()) << when;
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  };
  const float improvements = StatsManager::Instance().GetStat(StatsManager::StatID_UpgradeComplete);

  ImproveShelter();
  tapPadlock();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("getpeople-being-built");
  const int price = Wallet().ConvertTimeToPremium(m_shelter->GetUpgradeTimeLeft());
  Answer(1);
  expectFinished("the builders are at work", price);

  ImproveShelter();
  Skip(3600);
  tapPadlock();
  expectFinished("the builders have finished", 0);

  ImproveShelter();
  tapPadlock();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Skip(3 * 3600);
  Answer(1);
  expectFinished("they finish while the question is open", 0);
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_UpgradeComplete), improvements + 3);
}

TEST_F(GetPeople, ABoughtLevelEndsAllWorkAtTheShelter) {
  const auto buy = [this] {
    Press(Grid::ePeople + 34);
    Answer(1);
  };
  const int level = m_shelter->GetLevel();
  People().CreatePeople(m_shelter->GetEconomyDataForLevel(level + 1)->m_PopCap - People().GetPopulationCount(), true);
  ReachLevel(16);
  ImproveShelter();
  Wallet().SetPremium(0);
  buy();
  Answer(0);  // "OK" to "Not enough pearls"
  EXPECT_EQ(m_shelter->GetLevel(), level);

  Wallet().SetPremium(1000);
  buy();
  EXPECT_LT(Wallet().Premium(), 1000);
  EXPECT_EQ(m_shelter->GetLevel(), level + 2) << "the level that is being built has no room for anybody else";
  EXPECT_EQ(TechTree::Instance().GetBuildingPeakLevel("Shelter1"), level + 2);
  EXPECT_EQ(FreeVillagers(), People().GetPopulationCount());

  m_shelter->ApplyDamage(m_shelter->GetMaxHP() / 2);
  m_shelter->StartRepair();
  buy();
  Pass(1);
  EXPECT_EQ(m_shelter->GetLevel(), level + 3);
  EXPECT_EQ(m_shelter->GetHealthPercent(), 1);
  EXPECT_EQ(FreeVillagers(), People().GetPopulationCount());
}

TEST_F(CampWithoutShelter, OffersNoNewVillagersUntilTheFirstShelterIsFinished) {
  BuildCampFire();
  ReachLevel(2);
  const auto offersVillagers = [this] {
    const bool isOnHUD = Screen::FindButton(MenuLayerHUD::ePeople).has_value();
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
    EXPECT_TRUE(WaitForPage(Page::CampStatus));
    EXPECT_EQ(Screen::Read("Person0/Name"), World().GetPeopleManager().GetAllPeople()[0]->Name());
    const bool isInPanel = Screen::FindButton(MenuLayerHUDCampStatus::eAddSettler).has_value();
    Screenshot(isInPanel ? "camp-with-shelter" : "camp-without-shelter");
    EXPECT_EQ(isOnHUD, isInPanel);
    PressBack();
    EXPECT_TRUE(WaitForPage(Page::HUD));
    return isOnHUD && isInPanel;
  };
  EXPECT_FALSE(offersVillagers());

  Economy::Instance().SetCoins(100);
  for (const char* material : {"Plank", "Grass"}) Economy::Instance().SetResourceAmount(material, 10);
  const Ref<Building> shelter = DragCardTo("Shelter1", FindFreeGround({5, 4}));
  ASSERT_TRUE(shelter);
  EXPECT_FALSE(offersVillagers()) << "it is still being built";
  ASSERT_TRUE(WaitUntil([&] { return shelter->HasHarvestAction(); }, 200));
  ASSERT_TRUE(shelter->Harvest());
  Settle();
  EXPECT_TRUE(offersVillagers());
  shelter->SetLevel(1);
  shelter->StartUpgrade();
  EXPECT_TRUE(offersVillagers()) << "an upgrade changes nothing";
}

}  // namespace
