#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/EconomyDatabase.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "play/FakeServices.h"
#include "play/PanelPlayer.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/shared/MenuLayerMessage.h"

namespace {

using Exchange = MenuLayerExchangePopup;

class ExchangePopup : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    ReachLevel(Wallet().XpLevelTruncated() + 1);  // which unlocks the shelter's upgrade
    // The new level shows its story in the message banner.
    for (int pages = 0; pages < 10 && Screen::FindButton(MenuLayerMessage::eMessageBox); pages++) {
      Press(MenuLayerMessage::eMessageBox);
      Pass(1);
    }
    m_villagers = FreeVillagers();
  }

  // Confirms an upgrade of the shelter for which 10 coins and 2 of its first material are missing.
  void StartUnaffordableUpgrade() {
    m_shelter = World().FindBuildingByID("Shelter1");
    const ResourceBundle cost(*m_shelter->GetEconomyDataForLevel(m_shelter->GetLevel() + 1), false);
    for (const auto& [id, amount] : cost.m_Resources) Wallet().SetResourceAmount(id, amount);
    m_material = cost.m_Resources.begin()->first;
    Wallet().SetResourceAmount(m_material, Stock(m_material) - 2);
    Wallet().SetCoins(cost.m_Coins - 10);
    m_price = Wallet().CoinsToPremium(10) + Wallet().GetPremiumCostForResource(m_material, 2);
    Wallet().SetPremium(m_price);
    OpenUpgradePanel("Shelter1");
    Press(MenuLayerHUDUpgrade::eUpgrade);
    ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  }

  // Asks for 100 coins that the player lacks, which are worth 5 pearls, and for `ownPearls`.
  void Buy(int ownPearls) {
    const auto cost = std::make_shared<ResourceBundle>();
    cost->m_Coins = Wallet().Coins() + 100;
    cost->m_Premium = ownPearls;
    m_answers.clear();
    Wallet().SpendResources(cost, [this] { m_answers += "paid"; }, [this] { m_answers += "cancelled"; });
    ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  }

  Ref<Building> m_shelter;
  std::string m_material, m_answers;
  int m_price = 0, m_villagers = 0;
};

TEST_F(ExchangePopup, PayingSpendsWhatThereIsAndStartsTheUpgrade) {
  StartUnaffordableUpgrade();
  EXPECT_EQ(Screen::Read("Item0_Count"), "10");
  EXPECT_EQ(Screen::Read("Item1_Title"), phrase(m_material));
  EXPECT_EQ(Screen::Read("Item6_Cost"), std::to_string(m_price));
  EXPECT_FALSE(Screen::FindButton(Exchange::eAdvert)) << "there is no advert service";
  Screenshot("exchange");

  Press(Exchange::eExchange);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(m_shelter->GetBuildState(), Building::eBuildState_Upgrading);
  EXPECT_EQ(Wallet().Premium(), 0);
  EXPECT_EQ(Wallet().Coins(), 0);
  EXPECT_EQ(Stock(m_material), 0);
  EXPECT_LT(FreeVillagers(), m_villagers);
}

TEST_F(ExchangePopup, ClosingCostsNothing) {
  for (const bool byKey : {false, true}) {
    StartUnaffordableUpgrade();
    const int coins = Wallet().Coins(), material = Stock(m_material);
    byKey ? PressBack() : Press(Exchange::eExit);
    ASSERT_TRUE(WaitForPage(Page::HUD));
    EXPECT_EQ(m_shelter->GetBuildState(), Building::eBuildState_Idle);
    EXPECT_EQ(Wallet().Premium(), m_price);
    EXPECT_EQ(Wallet().Coins(), coins);
    EXPECT_EQ(Stock(m_material), material);
    EXPECT_EQ(FreeVillagers(), m_villagers);
  }
}

TEST_F(ExchangePopup, ThePurchasesOwnPearlsAreDueAsWell) {
  Wallet().SetPremium(55);
  Buy(50);
  Press(Exchange::eExchange);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(m_answers, "paid");
  EXPECT_EQ(Wallet().Premium(), 0);

  Wallet().SetPremium(54);
  Buy(50);
  EXPECT_EQ(Screen::Read("Exchange"), phrase("MorePremium"));
  Press(Exchange::eExchange);
  ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::IAP); }));
  EXPECT_EQ(m_answers, "cancelled");
  EXPECT_EQ(Wallet().Premium(), 54);
}

class ExchangePopupWithAdverts : public ExchangePopup {
 protected:
  FakeServices m_services;
};

TEST_F(ExchangePopupWithAdverts, AnAdvertPaysOnceAndOnlyForWhatIsMissing) {
  Wallet().SetPremium(2);
  Buy(3);
  EXPECT_FALSE(Screen::FindButton(Exchange::eAdvert)) << "the purchase's own pearls are not there";
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  Buy(2);
  Screenshot("exchange-advert");
  m_services.adverts.answer = FakeAnswer::eCancel;
  Press(Exchange::eAdvert);
  Pass(1);
  EXPECT_EQ(m_answers, "");
  m_services.adverts.answer = FakeAnswer::eSucceedTwice;
  Press(Exchange::eAdvert);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(m_answers, "paid");
  EXPECT_EQ(Wallet().Premium(), 0);
  EXPECT_EQ(Wallet().Coins(), 0);

  Buy(0);
  EXPECT_EQ(m_answers, "") << "the same advert paid again";
}

}  // namespace
