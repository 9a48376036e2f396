#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "hud/MenuLayerHUD.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "services/adverts/AdvertisingManager.h"

namespace {

AdvertisingManager& adverts() { return AdvertisingManager::Instance(); }

class Adverts : public Player {
 protected:
  void Watch() {
    EXPECT_TRUE(adverts().AttemptToShowAdvert(false));
    Pass(.1);
  }
  FakeServices m_services;
};

TEST_F(Adverts, OnlyAWatchedVideoPaysAndItPaysOnce) {
  ExpectError("Rewarded video failed");
  for (const auto& [answer, rewards] : {std::pair{FakeAnswer::eSucceed, 1},
                                        {FakeAnswer::eSucceedTwice, 1},
                                        {FakeAnswer::eCancel, 0},
                                        {FakeAnswer::eFail, 0}}) {
    const int seen = adverts().GetNumAdvertsSeenAllTime();
    m_services.adverts.answer = answer;
    Watch();
    EXPECT_EQ(adverts().GetNumUnclaimedRewards(), rewards);
    EXPECT_EQ(adverts().GetNumAdvertsSeenAllTime(), seen + 1);
    adverts().ResetUnclaimedRewards();
  }
}

TEST_F(Adverts, TheDailyLimitHoldsOverARestartAndEndsWithTheDay) {
  LoadVillage("MidGame");
  const int limit = SettingsDatabase::Instance().GetIntSetting("MAX_INCENTIVISED_ADVERT_PER_DAY");
  const int before = adverts().GetNumAdvertsSeenAllTime();
  while (adverts().CanAdvertBeUsedToSpeedUp(5) && m_services.adverts.videosShown < 100) Watch();
  EXPECT_EQ(m_services.adverts.videosShown, limit + 1);
  EXPECT_TRUE(adverts().AreRewardedAdvertsAvailable());

  ASSERT_TRUE(Restart());
  EXPECT_TRUE(m_services.adverts.isPaused);
  EXPECT_FALSE(adverts().CanAdvertBeUsedToSpeedUp(5));
  ASSERT_TRUE(Restart(86400));
  EXPECT_TRUE(adverts().CanAdvertBeUsedToSpeedUp(5));
  EXPECT_EQ(adverts().GetNumAdvertsSeenAllTime(), before + limit + 1);
}

TEST_F(Adverts, ReplaceOnlySmallPricesAndAreNotOfferedToBeginnersWhoCanPay) {
  EXPECT_FALSE(adverts().CanAdvertBeUsedToSpeedUp(5)) << "below the lowest level";
  SettingsDatabase::Instance().SetSetting("INCENTIVISED_ADVERT_MIN_XP_LEVEL", "1");
  const struct {
    int pearls, price;
    bool isOffered;
  } cases[] = {{5, 5, true}, {6, 5, false}, {0, 0, false}, {0, 1, true}, {0, 15, true}, {0, 16, false}};
  for (const auto& [pearls, price, isOffered] : cases) {
    Economy::Instance().SetPremium(pearls);
    EXPECT_EQ(adverts().CanAdvertBeUsedToSpeedUp(price), isOffered) << pearls << " pearls, price " << price;
  }
}

TEST_F(Adverts, WithoutAVideoThePlayerIsToldOrADeveloperSeesACountdown) {
  m_services.adverts.hasVideo = false;
  EXPECT_FALSE(adverts().AttemptToShowAdvert(true));
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_EQ(adverts().GetNumAdvertsSeenToday(), 0);
  Settle();

  adverts().SetAllowFakeAdverts(true);
  Watch();
  Screenshot("fake-advert");
  Press(MenuLayerHUD::eCoinStore);  // it lies behind the advert
  EXPECT_TRUE(WaitUntil([] { return !adverts().IsShowingAdvert(); }, 3));
  EXPECT_EQ(adverts().GetNumUnclaimedRewards(), 1);
  EXPECT_TRUE(isOnPage(Page::HUD));
  adverts().SetAllowFakeAdverts(false);
}

}  // namespace
