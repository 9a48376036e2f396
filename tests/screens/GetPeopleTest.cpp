#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/TechTree.h"
#include "hud/MenuLayerHUD.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "play/MenuPlayer.h"
#include "screens/MenuLayerGetPeople.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "world/Building.h"

namespace {

using Grid = MenuLayerGetPeople;
using Question = MenuLayerGenericPopup;

class GetPeople : public Player {
 protected:
  void SetUp() override {
    Player::SetUp();
    LoadVillage("EarlyGame");
    m_shelter = World().FindBuildingByID("Shelter1");
  }
  void Open() {
    TapBuilding(m_shelter);
    ASSERT_TRUE(WaitForPage(Page::CampStatus));
    Press(MenuLayerHUDCampStatus::eAddSettler);
    ASSERT_TRUE(WaitForPage(Page::GetPeople));
  }
  void Answer(int button) {
    ASSERT_TRUE(WaitForPopup(Popup::Generic));
    Screenshot("getpeople-question");
    Press(button);
    Pass(1.5);
  }
  static PeopleManager& People() { return World().GetPeopleManager(); }
  static Economy& Wallet() { return Economy::Instance(); }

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
  Answer(Question::eButtonTwo);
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

TEST_F(GetPeople, AShelterLevelBoughtDuringAnUpgradeOutlastsIt) {
  const int level = m_shelter->GetLevel();
  Wallet().SetPremium(0);
  Open();
  m_shelter->StartUpgrade();
  Press(Grid::ePeople + 34);
  Answer(Question::eButtonTwo);
  Answer(Question::eButtonOne);  // "OK" to "Not enough pearls"
  EXPECT_EQ(m_shelter->GetLevel(), level);

  Wallet().SetPremium(10000);
  for (int i = 0; i < 2; i++) {
    Press(Grid::ePeople + 34);
    Answer(Question::eButtonTwo);
  }
  EXPECT_LT(Wallet().Premium(), 10000);
  EXPECT_EQ(Screen::Read("Var:Capacity"), std::to_string(m_shelter->GetPopCap()));
  EXPECT_EQ(TechTree::Instance().GetBuildingPeakLevel("Shelter1"), level + 2);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  Skip(3600);
  ASSERT_TRUE(m_shelter->Harvest());
  EXPECT_EQ(m_shelter->GetLevel(), level + 2);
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
  const Ref<Building> shelter = PlaceBuilding("Shelter1");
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
