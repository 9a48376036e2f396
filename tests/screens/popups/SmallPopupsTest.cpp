#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "play/Player.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/popups/MenuLayerRateAppPopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/popups/MenuLayerSeasonChangedPopup.h"
#include "villagers/jobs/ScavengeDatabase.h"
#include "world/WeatherManager.h"

namespace {

Economy& economy() { return Economy::Instance(); }

// ---- rewards ----

class RewardPopup : public Player {
 protected:
  static ResourceBundle Coins(int amount) {
    ResourceBundle bundle;
    bundle.m_Coins = amount;
    return bundle;
  }
};

TEST_F(RewardPopup, PaysExactlyOnceOnEveryWayOut) {
  const std::pair<const char*, std::function<void()>> waysOut[] = {
      {"collect", [&] { Press(MenuLayerScavengePopup::eExit); }},
      {"back key", [&] { PressBack(); }},
      {"page change", [&] { startPage(Page::HUD, true); }},
      {"pause, then collect",
       [&] {
         Scenes::Pause(true);
         Scenes::Pause(false);
         Press(MenuLayerScavengePopup::eExit);
       }},
      {"closed window", [&] { ASSERT_TRUE(Restart()); }},
      {"crash after a save",
       [&] {
         World().ForceSaveNow();
         Scenes::Clear();
         ASSERT_TRUE(StartWithLessons());
       }},
  };
  for (const auto& [way, leave] : waysOut) {
    const int before = economy().Coins();
    MenuLayerScavengePopup::SetData(Coins(50));
    ASSERT_TRUE(WaitForPopup(Popup::Scavenge)) << way;
    EXPECT_EQ(economy().Coins(), before) << way;
    leave();
    Pass(1);
    EXPECT_EQ(economy().Coins(), before + 50) << way;
    Settle();
  }
}

TEST_F(RewardPopup, ShowsRewardsInTurnAndPaysEntriesThatHaveNoSlot) {
  const int coins = economy().Coins(), xp = economy().Xp(), shells = economy().GetResourceAmount("Shell");
  ResourceBundle large = Coins(7);
  for (const char* id : {"", "Rope", "Plank", "CeremonialDress"}) large.SetResource(id, 2);
  ScavengeRewardData gift;
  gift.m_Reward = "Shell";
  MenuLayerScavengePopup::SetData(large);
  MenuLayerScavengePopup::SetData(gift, nullptr);
  queuePopup(Popup::Scavenge);
  queueNotice("QuitTitle", "takes the only slot of the queue");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne);

  ASSERT_TRUE(WaitForPopup(Popup::Scavenge));
  Screenshot("reward-bundle");
  EXPECT_EQ(Screen::Read("VAR:Name"), phrase("Rope"));
  Press(MenuLayerScavengePopup::eExit);
  ASSERT_TRUE(WaitForPopup(Popup::Scavenge));
  Screenshot("reward-single");
  EXPECT_EQ(Screen::Read("VAR:Name"), phrase("Shell"));
  EXPECT_FALSE(Screen::Shows("VAR:Amount") || Screen::Shows("Slot02_NULL"));
  Press(MenuLayerScavengePopup::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(economy().Coins(), coins + 7);
  EXPECT_EQ(economy().GetResourceAmount("Shell"), shells + 1);
  EXPECT_EQ(economy().Xp(), xp + 1);
}

// ---- the rating question ----

class RatingPopup : public Player {
 protected:
  using Rating = MenuLayerRateAppPopup;
  bool IsAsked() {
    PlayerProfile::Instance().RequestRateApp();
    return WaitUntil([] { return isPopupShown(Popup::RateApp); }, 15);
  }
  static void SetAddress() { SettingsDatabase::Instance().SetSetting("RATE_APP_URL_OTHER", kAddress); }
  static constexpr const char* kAddress = "https://example.org/rate";
};

TEST_F(RatingPopup, AsksOnlyWhenThereIsAnAddressAndLeadsAGoodRatingThere) {
  EXPECT_FALSE(IsAsked());
  SetAddress();
  for (const int answer : {Rating::eExit, Rating::eLater, Rating::eRateNow}) {
    ASSERT_TRUE(IsAsked());
    Press(Rating::eStar1 + 1);
    Screenshot("rating");
    EXPECT_FALSE(Screen::Shows("3Star"));
    Press(Rating::eStar5);
    Press(Rating::eSubmit);
    Pass(.5);
    Screenshot("rating-invitation");
    Press(answer);
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
  EXPECT_EQ(Device::GetLastOpenedAddress(), kAddress);
  EXPECT_FALSE(IsAsked());
}

TEST_F(RatingPopup, AfterThreeStarsItNeverAsksAgain) {
  SetAddress();
  ASSERT_TRUE(IsAsked());
  Press(Rating::eStar1 + 2);
  Press(Rating::eSubmit);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_FALSE(IsAsked());
}

// ---- the question about notifications ----

class NewsPopup : public Player {
 protected:
  void SetUp() override {
    OpenScreen();
    ASSERT_TRUE(StartWithLessons());
    PlayerProfile::Instance().SetSeenIapWarning();
    QuestManager::Instance().SkipTutorial();
    World().LoadWorldFromResources("Levels/EarlyGame");
    ASSERT_TRUE(WaitForVillage());
  }
  bool Comes() {
    return WaitUntil([] { return Screen::Says(phrase("NotificationRegistrationTitle")); }, 15);
  }
};

TEST_F(NewsPopup, ComesOnceAfterEachStartUntilItIsAnswered) {
  ASSERT_TRUE(Comes());
  Screenshot("news");
  PressBack();
  Pass(1);
  EXPECT_FALSE(Comes()) << "Escape means: not now";
  ASSERT_TRUE(Restart());
  ASSERT_TRUE(Comes());
  Press(MenuLayerGenericPopup::eButtonOne);
  Pass(1);
  EXPECT_FALSE(Comes());
  ASSERT_TRUE(Restart());
  EXPECT_FALSE(Comes());
}

// ---- seasons ----

class SeasonPopup : public Player {};

TEST_F(SeasonPopup, AnnouncesTheNewSeasonAndItsPerk) {
  WeatherManager::Instance().SetSeasonAutumn();
  Skip(3 * 24 * 3600);
  for (int i = 0; i < 5 && !WaitUntil([] { return isPopupShown(Popup::SeasonChanged); }, 2); i++)
    removePopup("");  // closes the other popups of those days
  ASSERT_TRUE(WaitForPopup(Popup::SeasonChanged));
  Screenshot("season");
  EXPECT_EQ(Screen::Read("Var:Perk"), phrase("NewSeasonWinterPerk"));
  Press(MenuLayerSeasonChangedPopup::eExit);
  EXPECT_TRUE(WaitUntil([] { return !isPopupShown(); }));
}

}  // namespace
