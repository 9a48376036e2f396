#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/Menus.h"
#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "economy/Economy.h"
#include "hud/MenuLayerHUD.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "play/Player.h"
#include "screens/popups/PopupData.h"
#include "screens/shared/MenuLayer2DParticles.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "screens/shared/MenuLayerMessage.h"
#include "screens/shared/MenuLayerParticles.h"
#include "world/Store.h"
#include "world/WeatherManager.h"

namespace {

// ---- the message banner ----

using Message = MenuLayerMessage;

class MessageBanner : public Player {
 protected:
  void TapAnywhere() { Tap({300, 400}); }
  // Also while a popup is open, when Screen sees only that.
  static bool Shows(const char* text) { return findLayer<Message>()->GetHierarchy()->Find(text)->IsShown(); }
};

TEST_F(MessageBanner, TheFirstTapCompletesTheTextAndTheSecondBringsTheNextMessage) {
  const struct {
    const char *description, *entity;
  } cases[] = {{"TutorialHarvestWood:LEFT", "VAR:MsgLeft"},
               {"TutorialHarvestWater:right", "VAR:MsgRight"},
               {"Story1_1:nar", "VAR:MsgNar"},
               {"TutorialUpgrade1:obj:soon", "VAR:MsgObj"},
               {"TutorialMoveBuildings", "VAR:MsgBtm"}};
  for (const auto& message : cases) Message::ParseAndQueueMessage(message.description);
  int waiting = int(std::size(cases));
  for (const auto& message : cases) {
    SCOPED_TRACE(message.description);
    Pass(.4);
    TapAnywhere();
    Screenshot(std::string("message-") + (message.entity + 7));
    const std::string_view description = message.description;
    EXPECT_EQ(Screen::Read(message.entity), phrase(description.substr(0, description.find(':'))));
    EXPECT_EQ(Message::GetMessageQueueCount(), waiting);
    TapAnywhere();
    EXPECT_EQ(Message::GetMessageQueueCount(), --waiting);
  }
  Pass(.4);
  EXPECT_FALSE(Screen::FindButton(Message::eMessageBox));
}

TEST_F(MessageBanner, ClearingSparesLaterMessagesWhoseTimeRunsOnlyOnceTheyShow) {
  for (int i = 0; i < 3; i++) Message::QueueMessage("old", Message::eTutorialBottom);
  Pass(1);
  Message::ClearAllMessages();
  Message::ParseAndQueueMessage("NoSuchTag:obj:1.5");
  Pass(1.5);
  EXPECT_EQ(Message::GetMessageQueueCount(), 1);
  EXPECT_EQ(Screen::Read("VAR:MsgObj"), "NoSuchTag");
  Pass(.5);
  EXPECT_EQ(Message::GetMessageQueueCount(), 0);
}

TEST_F(MessageBanner, AButtonBelowTheBannerStillWorks) {
  Message::QueueMessage("This text is still being revealed when the player taps the coins", Message::eObjective);
  Pass(.4);
  Press(MenuLayerHUD::eCoinStore);
  EXPECT_TRUE(WaitForPage(Page::CoinStore));
}

TEST_F(MessageBanner, WaitsBehindAPopupAndReturnsWithItsText) {
  Message::ParseAndQueueMessage("TutorialHandOver:btm");
  Pass(4);
  PressBack();
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Screenshot("message-behind-popup");
  EXPECT_FALSE(Shows("VAR:MsgBtm"));
  Pass(9);
  PressBack();
  ASSERT_TRUE(WaitUntil([] { return !isPopupShown(); }));
  Pass(.5);
  Screenshot("message-after-popup");
  EXPECT_TRUE(Shows("VAR:MsgBtm"));
  EXPECT_EQ(Message::GetMessageQueueCount(), 1);
  TapAnywhere();
  Pass(.5);
  EXPECT_FALSE(Shows("VAR:MsgBtm"));
}

TEST_F(MessageBanner, LeavesTheLevelUpScreenAloneAndReturnsAfterIt) {
  for (const bool isOpen : {true, false}) {
    SCOPED_TRACE(isOpen ? "opened before" : "queued while the screen is about to open");
    if (isOpen) Message::ParseAndQueueMessage("TutorialHandOver:btm");
    Pass(4);
    startPage(Page::LevelUp);
    if (!isOpen) Message::ParseAndQueueMessage("TutorialHandOver:btm");
    for (int frame = 0; frame < 80; frame++) {
      Step();
      ASSERT_FALSE(Shows("VAR:MsgBtm")) << frame;
    }
    Press(MenuLayerHUDLevelUp::eClose);
    ASSERT_TRUE(WaitForPage(Page::HUD));
    EXPECT_EQ(Screen::Read("VAR:MsgBtm"), phrase("TutorialHandOver"));
    Message::ClearAllMessages();
  }
}

TEST_F(MessageBanner, AMessageThatIsOverDoesNotAppearAgain) {
  const struct {
    const char* what;
    double secondsBefore, secondsBehind;
    bool isCleared, isPage;
  } cases[] = {{"its time runs out behind a popup", .5, 6, false, false},
               {"its time runs out on another page", .5, 6, false, true},
               {"it is dropped behind a popup", .5, 1, true, false},
               {"it is dropped before it was opened", 0, 1, true, false}};
  for (const auto& step : cases) {
    SCOPED_TRACE(step.what);
    const auto cover = [&](bool isCovered) {
      if (step.isPage) return startPage(isCovered ? Page::Settings : Page::HUD);
      PressBack();
    };
    if (step.secondsBefore == 0) cover(true);
    Message::ParseAndQueueMessage("TutorialHandOver:btm:6");
    Pass(step.secondsBefore);
    if (step.secondsBefore > 0) cover(true);
    Pass(step.secondsBehind);
    if (step.isCleared) Message::ClearAllMessages();
    Pass(.1);
    cover(false);
    bool hasAppeared = false;
    ASSERT_TRUE(WaitUntil([] { return isOnPage(Page::HUD) && !isPopupShown(); }));
    for (int frame = 0; frame < 40; frame++, Step()) hasAppeared |= Shows("VAR:MsgBtm");
    EXPECT_FALSE(hasAppeared);
    EXPECT_EQ(Message::GetMessageQueueCount(), 0);
  }
}

TEST_F(MessageBanner, AnOpenMessageFollowsTheLanguage) {
  Message::QueueMessage("TutorialRepairBuilding2", Message::eTutorialBottom, Message::kUntilTapped, "", "75");
  Pass(.5);
  const std::string english = Screen::Read("VAR:MsgBtm");
  EXPECT_EQ(english, phraseWith("TutorialRepairBuilding2", {"75"}));
  PlayerProfile::Instance().SetLangauge(PlayerProfile::eArabic);
  Pass(.1);
  EXPECT_EQ(Screen::Read("VAR:MsgBtm"), phraseWith("TutorialRepairBuilding2", {"75"}));
  EXPECT_NE(Screen::Read("VAR:MsgBtm"), english);
}

// ---- the spotlight ----

using Spotlight = Player;

TEST_F(Spotlight, AppearsInPlaceThenMovesAndSticksToTheWorld) {
  MenuLayer2DSpotlight& spot = *MenuLayer2DSpotlight::GetInstance();
  spot.ShowSpot2D({-400, 0}, 500, 300, false);
  spot.ShowTapIcon(true);
  EXPECT_TRUE(spot.IsInPosition());
  Pass(1);
  EXPECT_FALSE(Screen::Shows("TapFan"));
  Pass(1);
  EXPECT_TRUE(Screen::Shows("TapFan"));
  Screenshot("spot");

  const Vector3 store = Store::GetInstance()->GetPosition();
  spot.ShowSpot3D(store, 8, false);
  Pass(.3);
  EXPECT_FALSE(spot.IsInPosition());
  LookAt(store + Vector3(6, 0, 4));
  Screenshot("spot-world");
  EXPECT_LT(glm::distance(*Screen::PositionOf("SpotLightNull"), OnScreen(store)), 2);

  spot.HideSpot(false, true);
  Pass(.5);
  EXPECT_FALSE(Screen::Shows("SpotLightNull") || Screen::Shows("TapFan"));
}

// Otherwise the darkness around a lesson's spot on the island would cover the next page.
TEST_F(Spotlight, ALetterboxLeavesTheSpotInItsRenderGroup) {
  MenuLayer2DSpotlight& spot = *MenuLayer2DSpotlight::GetInstance();
  MenuLayer2DSpotlight::SetLayerInfrontOfMenus();
  spot.SetLetterBox(true);
  EXPECT_EQ(spot.GetRenderGroupName(), "top3");
  MenuLayer2DSpotlight::SetLayerBehindMenus();
  EXPECT_EQ(spot.GetRenderGroupName(), "top3");
  spot.SetLetterBox(true);
  spot.SetLetterBox(false);
  EXPECT_EQ(spot.GetRenderGroupName(), "vignette");
}

TEST_F(Spotlight, TheLetterboxKeyWorksOnlyForDevelopers) {
  MenuLayer2DSpotlight& spot = *MenuLayer2DSpotlight::GetInstance();
  PressKey("6");
  EXPECT_FALSE(spot.IsLetterboxVisible());

  for (const auto& command : Kiv::DebugMenu::Instance().GetDebugMenuItems())
    if (command->m_Title.starts_with("DeveloperKeys")) command->m_Callback();
  PressKey("6");
  EXPECT_TRUE(QuestManager::Instance().IsNonInteractiveMode());
  EXPECT_FALSE(spot.SetLetterBox(true));
  Pass(.7);
  EXPECT_TRUE(spot.SetLetterBox(true));
  Screenshot("letterbox");
}

// ---- flying coins and pearls ----

class FlyingRewards : public Player {
 protected:
  void SetUp() override {
    Player::SetUp();
    Economy::Instance().SetCoins(0);
    Economy::Instance().SetPremium(0);
    Layer().AwardCoins(610, {-300, 200}, 75);
    Layer().AwardPremium(1001, {300, 200}, 75);
  }
  static MenuLayerParticles& Layer() { return *MenuLayerParticles::GetInstance(); }
  static std::pair<int, int> Wallet() { return {Economy::Instance().Coins(), Economy::Instance().Premium()}; }
};

TEST_F(FlyingRewards, AreCreditedOnArrivalAndWaitForPopups) {
  Pass(.5);
  Screenshot("coins");
  EXPECT_EQ(Wallet(), std::pair(0, 0));
  queueNotice("UI_Ok", "UI_Ok");
  Pass(4);
  Screenshot("coins-behind-popup");
  EXPECT_FALSE(Layer().GetHierarchy()->Find("Root")->IsShown());
  EXPECT_EQ(Layer().GetPendingCoins(), 610);
  PressBack();
  ASSERT_TRUE(WaitUntil([] { return Wallet().first > 300; }));
  Screenshot("coins-arriving");
  Pass(4);
  EXPECT_EQ(Wallet(), std::pair(610, 1001));
}

TEST_F(FlyingRewards, SurviveClosingTheGameInMidFlight) {
  ASSERT_TRUE(WaitUntil([] { return Wallet().first > 0; }));
  ASSERT_GT(Layer().GetPendingPremium(), 0);
  ASSERT_TRUE(Restart());
  Pass(4);
  EXPECT_EQ(Wallet(), std::pair(610, 1001));
}

TEST_F(FlyingRewards, DoNotReachTheNextWorld) {
  World().UnloadWorld();
  EXPECT_EQ(Layer().GetPendingCoins() + Layer().GetPendingPremium(), 0);
}

// ---- ultrawide displays ----

using Ultrawide = Player;

TEST_F(Ultrawide, FullScreenElementsReachTheEdges) {
  Drawing::SetSize(5120, 1440);
  Pass(.1);
  int found = 0;
  for (const auto& layer : Menus::GetMenuLayers())
    for (const char* name : {"loadingSplash", "TapHit", "Dim"})
      if (SVGEntity* entity = layer->GetHierarchy()->Find(name)) {
        const SVGEntity::Bounds bounds = entity->GetBounds();
        EXPECT_TRUE(bounds.tl.x <= MenuLayer::GetLeftX() && bounds.br.x >= MenuLayer::GetRightX())
            << name << " of " << layer->GetName();
        found++;
      }
  EXPECT_GT(found, 10);
}

// ---- weather on the screen ----

using WeatherParticles = Player;

TEST_F(WeatherParticles, ComeAndGoWithHeavyRain) {
  SVGEntity* root = findLayer<MenuLayer2DParticles>()->GetHierarchy()->Find("Root");
  const auto* drops = dynamic_cast<const SVGParticleSystem*>(static_cast<SVGEntity*>(root->LastChild()));
  ASSERT_TRUE(drops);
  WeatherManager::Instance().SetWeather("HeavySidewaysRain");
  Pass(4);
  Screenshot("rain");
  EXPECT_GT(drops->GetNumActiveParticles(), 0);
  WeatherManager::Instance().SetWeather("LightRain");
  EXPECT_TRUE(WaitUntil([&] { return drops->GetNumActiveParticles() == 0; }, 10));
}

// ---- the language picker ----

using LanguagePicker = Player;

TEST_F(LanguagePicker, SwitchesAtTheTapAndAnnouncesItOnceOnLeaving) {
  struct Listener : Referable {
    void Count() { calls++; }
    int calls = 0;
  } listener;
  EventManager::Instance().RegisterForEvent({&listener, &Listener::Count}, "langSel");
  startPage(Page::LanguageSelect);
  ASSERT_TRUE(WaitForPage(Page::LanguageSelect));
  Press(MenuLayerLanguageSelect::eTurkish);
  Pass(.5);
  Screenshot("language");
  EXPECT_EQ(PlayerProfile::Instance().GetLanguage(), PlayerProfile::eTurkish);
  EXPECT_NEAR(Screen::PositionOf("SelectionRing")->x, Screen::PositionOf("Turkish_Null")->x, 2);

  Press(MenuLayerLanguageSelect::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(listener.calls, 1);
}

}  // namespace
