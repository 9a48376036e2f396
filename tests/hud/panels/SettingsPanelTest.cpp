/*
 * Plays the settings page as a player would, by pressing buttons, and reads the outcome from the
 * screen, from PlayerProfile and AudioManager, and from the fake services. Tests on the plain
 * fixture add no services of their own, while those on SettingsPanelOnline hold fakes for as long
 * as the test lasts. The singletons are shared state that outlives a page, so the test for saving
 * has to undo its changes in memory before it loads the profile again.
 */
#include "Kiv/SVG/scene/SVGImage.h"
#include "economy/SettingsDatabase.h"
#include "hud/panels/MenuLayerHUDSettings.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "screens/MenuLayerCredits.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "services/audio/AudioManager.h"

namespace {

using Panel = MenuLayerHUDSettings;
using SettingsPanel = MenuPlayer;

// The fakes are a member, so they exist before SetUp runs and until the fixture object is
// destroyed after the test.
class SettingsPanelOnline : public MenuPlayer {
 protected:
  FakeServices m_services;
};

TEST_F(SettingsPanel, OffersNothingThatNeedsAnAbsentService) {
  OpenFromBell(Page::Settings);
  Screenshot("settings");
  for (int code : {Panel::eFBlogin, Panel::eTermsAndConditions, Panel::eAnalytics})
    EXPECT_FALSE(Screen::FindButton(code)) << code;
  // This switch needs no service, so it has to work here too.
  Press(Panel::eMinimalUI);
  EXPECT_TRUE(PlayerProfile::Instance().MinimalUI());
}

TEST_F(SettingsPanelOnline, EverySwitchWorksAndIsSaved) {
  // Each row holds a button and the elements visible before and after one press. Minimal UI is the
  // only one that starts switched off.
  constexpr struct {
    int code;
    const char *before, *after;
  } kSwitches[] = {{Panel::eSFX, "SFX_On", "SFX_Off"},
                   {Panel::eMusic, "Music_On", "Music_Off"},
                   {Panel::eMinimalUI, "MinimalUIOff", "MinimalUIOn"},
                   {Panel::eAnalytics, "AnalyticsOn", "AnalyticsOff"}};
  PlayerProfile& profile = PlayerProfile::Instance();
  // Taken before the first press, this copy holds the default settings.
  Json untouched = Json::Object();
  profile.Serialize(untouched);

  OpenFromBell(Page::Settings);
  for (const auto& [code, before, after] : kSwitches) {
    EXPECT_TRUE(Screen::Shows(before)) << before;
    Press(code);
    EXPECT_TRUE(Screen::Shows(after) && !Screen::Shows(before)) << after;
  }
  // All five buttons turn the same switch. It starts on, so the expected texts are Off, On, Off,
  // On, Off, and the odd number of presses leaves it off for the check after the reload.
  for (bool isOn = true; int code : {Panel::eBuild, Panel::eUpgrade, Panel::eCraft, Panel::eHarvest, Panel::eIdle}) {
    Press(code);
    isOn = !isOn;
    EXPECT_EQ(Screen::Read("Harvest_Text"), isOn ? "On" : "Off") << code;
  }
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // The game is killed after its next autosave. A new process would start with the default settings.
  Pass(11);
  // The live profile must be reset between clearing the scene and loading. Otherwise it would
  // still hold the changed switches, and the checks below would pass even if nothing had been
  // saved.
  Scenes::Clear();
  profile.DeSerialize(untouched);
  profile.Load();
  ASSERT_TRUE(StartWithLessons());
  Settle();
  OpenFromBell(Page::Settings);
  for (const auto& [code, before, after] : kSwitches) EXPECT_TRUE(Screen::Shows(after)) << after;
  EXPECT_EQ(Screen::Read("Idle_Text"), "Off");
  EXPECT_TRUE(AudioManager::Instance().IsMusicMuted() && AudioManager::Instance().IsSFXMuted());
  PressBack();
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(SettingsPanel, TheLanguagePickerReturnsHereWithTheNewFlag) {
  OpenFromBell(Page::Settings);
  const auto flag = [] { return static_cast<SVGImage*>(Screen::Find("Flag"))->GetTextureName(); };
  const std::string before = flag();
  Press(Panel::eLanguageSelect);
  Press(MenuLayerLanguageSelect::eTurkish);
  Press(MenuLayerLanguageSelect::eConfirm);
  ASSERT_TRUE(WaitForPage(Page::Settings));
  EXPECT_NE(flag(), before);
}

TEST_F(SettingsPanel, TheCreditsScrollToTheirEndStartOverAndGiveTheCameraBack) {
  const Camera& camera = *Eye().GetCamera();
  OpenFromBell(Page::Settings);
  // Gives the camera time to come to rest, since this position is the reference for both ways
  // back.
  Pass(5);
  const Vector3 position = camera.GetObject().GetPosition();
  const float fieldOfView = camera.m_FieldOfView;
  const auto expectCameraBack = [&] {
    EXPECT_TRUE(camera.IsEnabled() && !Eye().GetCreditsOverride());
    EXPECT_LT(glm::length(camera.GetObject().GetPosition() - position), .1f);
    EXPECT_EQ(camera.m_FieldOfView, fieldOfView);
  };

  Press(Panel::eCredits);
  ASSERT_TRUE(WaitForPage(Page::Credits));
  Pass(14);
  Screenshot("credits");
  Pass(12);
  Screenshot("credits-end");
  const SVGEntity& lines = *Screen::Find("Scroll_Null");
  // The text must have passed the top by now. Seeing it beyond the bottom within the next 60 means
  // that it has started over.
  ASSERT_LT(lines.GetPosition().y, MenuLayer::GetTopY());
  EXPECT_TRUE(WaitUntil([&] { return lines.GetPosition().y > MenuLayer::GetBotY(); }, 60));
  Press(MenuLayerCredits::eExit);
  ASSERT_TRUE(WaitForPage(Page::Settings));
  expectCameraBack();

  // The back key leads to the HUD instead of the settings, so the camera must be restored on this
  // way out as well.
  Press(Panel::eCredits);
  ASSERT_TRUE(WaitForPage(Page::Credits));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  expectCameraBack();
}

TEST_F(SettingsPanelOnline, SignsInAndOutAndOpensTheTerms) {
  SettingsDatabase::Instance().SetSetting("EXTERNAL_TERMS_AND_CONDITIONS", "https://example.org/terms");
  OpenFromBell(Page::Settings);
  Press(Panel::eFBlogin);
  // Signing in may take a while, so the name is waited for. Signing out must take effect by the
  // time the press returns.
  EXPECT_TRUE(WaitUntil([] { return Screen::Read("Faceboook_UserName") == FakeSocialNetwork::kUserName; }));
  Screenshot("settings-online");
  Press(Panel::eFBlogout);
  EXPECT_FALSE(m_services.social.isLoggedIn || Screen::Shows("Faceboook_UserName"));
  Press(Panel::eTermsAndConditions);
  EXPECT_EQ(Device::GetLastOpenedAddress(), "https://example.org/terms");
}

}  // namespace
