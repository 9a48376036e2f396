#include "Kiv/SVG/text/DictionaryManager.h"
#include "play/FakeServices.h"
#include "play/PanelPlayer.h"
#include "screens/popups/MenuLayerSpeedUpPopup.h"
#include "services/adverts/AdvertisingManager.h"
#include "villagers/jobs/HarvestableBuilding.h"

namespace {

using SpeedUp = MenuLayerSpeedUpPopup;

class SpeedUpPopup : public PanelPlayer {
 protected:
  void SetUp() override {
    PanelPlayer::SetUp();
    LoadIdleVillage("EarlyGame");
    m_field = dynamic_cast<HarvestableBuilding*>(SendCrew("SunnyField", "Corn", 1).Get());
  }
  void Open() {
    if (World().GetSelectedBuilding() != m_field.Get()) TapBuilding(m_field);
    PressContextButton("SpeedUp");
    ASSERT_TRUE(WaitForPopup(Popup::SpeedUp));
  }

  Ref<HarvestableBuilding> m_field;
};

TEST_F(SpeedUpPopup, FinishesTheTaskForExactlyItsPrice) {
  const int price = Wallet().ConvertTimeToPremium(m_field->GetHarvestTimeLeft());
  Wallet().SetPremium(price);
  for (const bool byKey : {false, true}) {
    Open();
    byKey ? PressBack() : Press(SpeedUp::eExit);
    ASSERT_TRUE(WaitForPage(Page::HUD));
    EXPECT_TRUE(m_field->IsHarvesting());
  }

  Open();
  EXPECT_EQ(Screen::Read("PremiumCost"), std::to_string(price));
  EXPECT_FALSE(Screen::FindButton(SpeedUp::eAdvert)) << "there is no advert service";
  Screenshot("speed-up");
  const AnalyticsLog analytics;
  Press(SpeedUp::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(m_field->IsHarvesting());
  EXPECT_EQ(Wallet().Premium(), 0);
  EXPECT_EQ(analytics.Read("actionSkipped", "action"), "SpeedUpHarvesting");
}

TEST_F(SpeedUpPopup, WithoutPearlsItLeadsToTheStore) {
  Wallet().SetPremium(0);
  Open();
  EXPECT_EQ(Screen::Read("SpeedUpLabel"), phrase("MorePremium"));
  Press(SpeedUp::eConfirm);
  ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::IAP); }));
  EXPECT_FALSE(isPopupShown(Popup::SpeedUp));
  EXPECT_TRUE(m_field->IsHarvesting());
}

class SpeedUpPopupWithAdverts : public SpeedUpPopup {
 protected:
  FakeServices m_services;
};

TEST_F(SpeedUpPopupWithAdverts, AnAdvertFinishesOneTaskForFree) {
  const int pearls = Wallet().Premium();
  m_services.adverts.answer = FakeAnswer::eSucceedTwice;
  Open();
  Screenshot("speed-up-advert");
  Press(SpeedUp::eAdvert);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(m_field->IsHarvesting());
  EXPECT_EQ(Wallet().Premium(), pearls);

  int finished = 0;
  Wallet().SpeedUpTask([&] { finished++; }, [] { return 60; }, "SpeedUpBuilding");
  ASSERT_TRUE(WaitForPopup(Popup::SpeedUp));
  EXPECT_EQ(finished, 0) << "the same advert paid again";
}

TEST_F(SpeedUpPopupWithAdverts, ATaskThatEndsDuringTheAdvertIsNotFinishedAgain) {
  int finished = 0;
  const auto secondsLeft = [] { return AdvertisingManager::Instance().GetNumAdvertsSeenToday() > 0 ? 0 : 60; };
  Wallet().SpeedUpTask([&] { finished++; }, secondsLeft, "SpeedUpBuilding");
  ASSERT_TRUE(WaitForPopup(Popup::SpeedUp));
  Press(SpeedUp::eAdvert);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(isPopupShown());
  EXPECT_EQ(finished, 0);
}

}  // namespace
