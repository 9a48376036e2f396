/*
 * Shows the current settings and passes each press to the object that owns the setting, keeping no
 * copy of a switch's state. Instance binds the scene's entities before other methods use them;
 * EnterPage then lays out the rows and links and fills in the texts. While focused, Process polls
 * the login before it handles a press and redraws the switches after it. Reminder labels aren't
 * polled, so whatever changes them must call UpdateNotificationButtons. Leaving asks the world for
 * an autosave.
 */
#include "hud/panels/MenuLayerHUDSettings.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/shell/BuildVersionMarker.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/SettingsDatabase.h"
#include "engine/app/Device.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/shared/MenuLayerLanguageSelect.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "services/platform/PushAnalyticsManager.h"
#include "services/social/SocialNetworkManager.h"

static const std::string& termsAddress() {
  return SettingsDatabase::Instance().GetStringSetting("EXTERNAL_TERMS_AND_CONDITIONS");
}

static void recordOption(std::string action, std::string option) {
  AnalyticsEvent event("options");
  event.SetParameter("action", std::move(action));
  event.SetParameter("option", std::move(option));
  Analytics::Instance().RecordEvent(event);
}

bool MenuLayerHUDSettings::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Bind(m_FBLogin, "FB_Login");
  Bind(m_FBLogout, "FB_Logout");
  Bind(m_FBUsername, "Faceboook_UserName");
  Bind(m_VersionText, "VAR:VersionNumber");
  Bind(m_K7Mail, "K7Mail");
  Bind(m_Flag, "Flag");
  Bind(m_SocialLink, "SocialLink");
  Bind(m_TermsLink, "TermsLink");
  Bind(m_CreditsLink, "CreditsLink");

  const SceneBinder scene = Scene();
  m_Music = {&scene.Get("Music_On"), &scene.Get("Music_Off")};
  m_SFX = {&scene.Get("SFX_On"), &scene.Get("SFX_Off")};
  m_MinimalUI = {&scene.Get("MinimalUIOn"), &scene.Get("MinimalUIOff")};
  m_Analytics = {&scene.Get("AnalyticsOn"), &scene.Get("AnalyticsOff")};
  // UpdateNotificationButtons walks this array by category number and uses each entry unchecked,
  // so a new category needs a label bound here.
  Bind(m_NotificationLabels[GameNotifications::eReminder], "Idle_Text");
  Bind(m_NotificationLabels[GameNotifications::eBuild], "Build_Text");
  Bind(m_NotificationLabels[GameNotifications::eUpgrade], "Upgrade_Text");
  Bind(m_NotificationLabels[GameNotifications::eHarvest], "Harvest_Text");
  Bind(m_NotificationLabels[GameNotifications::eCraft], "Craft_Text");
  FitLabels();
  return isInstanced;
}

void MenuLayerHUDSettings::FitLabels() {
  constexpr struct {
    const char *label, *box;
    float maxFontSize;
  } kLabels[] = {{"TermsAndConditions", "Large_Lozenge_Button", 55},
                 {"K7RegisterLabel", "Lozenge_Button_Copy_Copy_Copy_002_Copy", 55},
                 {"K7LoginLabel", "Lozenge_Button_Copy_Copy_Copy_002", 55},
                 {"Log_Out", "Log_Out_Bounds", 60},
                 {"Log_In", "Log_In_Bounds", 60}};
  for (const auto& [label, box, maxFontSize] : kLabels) {
    // The text gets 90 % of its box in both directions: a box of 400 by 100 leaves 360 by 90,
    // which keeps a margin at the edges. The box is measured without its children so that they
    // can't enlarge it.
    const SVGEntity::Bounds bounds = Scene().Get(box).GetBoundsExlcudeChildren();
    SVGText& text = Scene().Get<SVGText>(label);
    text.SetAutoFontSize((bounds.br - bounds.tl) * .9f, 1, maxFontSize);
    text.Touch();
  }
}

void MenuLayerHUDSettings::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  AudioManager::Instance().PlaySFX("SFX_MenuSwipe");
  const std::string& buildTime = BuildVersionMarker::BUILD_TIME();
  m_VersionText->SetText("Version:" + BuildVersionMarker::BUILD_VERSION() +
                         (buildTime.empty() ? "" : " - " + buildTime));
  // Makes UpdateSocialButtons write the name again on each entry, even if the login state hasn't
  // changed since the last visit.
  m_RefreshUserName = true;
  ArrangeSwitches();
  ArrangeLinks();
  UpdateSocialButtons();
  UpdateSwitches();
  UpdateNotificationButtons();
  const PlayerProfile& profile = PlayerProfile::Instance();
  m_K7Mail->SetVisible(profile.IsK7LoginAvailable());
  m_Flag->SetTexture(profile.GetLanguageFlag());
  Kiv::DebugMenu::Instance().AllowSecretTaps(true);
}

bool MenuLayerHUDSettings::ExitPage(eMenuAction action) {
  if (!MenuLayerQXMenu::ExitPage(action)) return false;
  // Requested once on leaving rather than at each press. There may be no world, and if the base
  // class refuses the exit, nothing is requested yet.
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
  Kiv::DebugMenu::Instance().AllowSecretTaps(true);
  return true;
}

void MenuLayerHUDSettings::Close() { returnToIsland(); }

void MenuLayerHUDSettings::Process() {
  MenuLayerQXMenu::Process();
  if (!HasFocus()) return;
  UpdateSocialButtons();
  HandleMenuEvent();
  // Comes after the press is handled, so a switch shows its new face in the same frame.
  UpdateSwitches();
}

// ---- what it shows ----

// The switch for play data is offered only when a service could collect any. Otherwise the others share its space.
void MenuLayerHUDSettings::ArrangeSwitches() {
  const bool canCollect = Portun::Services::PushAnalyticsManager::IsServicePresent();
  const float spacing = canCollect ? 152 : 212;  // scene units
  const SceneBinder scene = Scene();
  scene.Get("AnalyticsRow").SetVisible(canCollect);
  float y = scene.Get("SoundRow").GetPosition().y;
  // y adds up from row to row. With SoundRow at 100, the two rows land at 252 and 404 when
  // AnalyticsRow is shown, or at 312 and 524 when it is hidden.
  for (const char* row : {"MusicRow", "MinimalUIRow"}) scene.Get(row).SetPositionY(y += spacing);
}

// Links that would lead nowhere are left out, and the others are centred in their row.
void MenuLayerHUDSettings::ArrangeLinks() {
  constexpr float kSpacing = 572;  // scene units
  const std::pair<SVGEntity*, bool> links[] = {{m_SocialLink, SocialNetworkManager::IsNetworkPresent()},
                                               {m_TermsLink, !termsAddress().empty()},
                                               {m_CreditsLink, true}};
  // Starts half the row's width left of centre. Three links sit at -572, 0 and 572, two at -286
  // and 286, one at 0. The credits link is always offered, so the count is at least one.
  float x = -kSpacing / 2 * float(std::ranges::count(links, true, &std::pair<SVGEntity*, bool>::second) - 1);
  for (const auto& [link, isOffered] : links) {
    link->SetVisible(isOffered);
    // A hidden link takes a position too but doesn't move x on, so the next one offered fills its
    // place.
    link->SetPositionX(x);
    if (isOffered) x += kSpacing;
  }
}

// The user's name arrives some time after the login.
void MenuLayerHUDSettings::UpdateSocialButtons() {
  const SocialNetworkManager& network = SocialNetworkManager::Instance();
  // The old state has to be compared before the next line overwrites it; a change either way asks
  // for the name to be written afresh.
  if (network.IsLoggedIn() != m_IsLoggedIn) m_RefreshUserName = true;
  m_IsLoggedIn = network.IsLoggedIn();
  m_FBLogin->SetVisible(!m_IsLoggedIn);
  m_FBLogout->SetVisible(m_IsLoggedIn);
  m_FBUsername->SetVisible(m_IsLoggedIn);
  if (!m_IsLoggedIn || !m_RefreshUserName) return;
  m_FBUsername->SetText(network.GetUsername());
  // Stays set while the name is empty, so the next frames ask again; once a name has come, the
  // text is left alone until the next login or entry.
  m_RefreshUserName = network.GetUsername().empty();
}

void MenuLayerHUDSettings::Switch::Show(bool isOn) const {
  m_On->SetVisible(isOn);
  m_Off->SetVisible(!isOn);
}

void MenuLayerHUDSettings::UpdateSwitches() {
  m_MinimalUI.Show(PlayerProfile::Instance().MinimalUI());
  m_Music.Show(!AudioManager::Instance().IsMusicMuted());
  m_SFX.Show(!AudioManager::Instance().IsSFXMuted());
  m_Analytics.Show(PlayerProfile::Instance().GetAnalyticsEnabled());
}

void MenuLayerHUDSettings::UpdateNotificationButtons() {
  const GameNotifications& notifications = PlayerProfile::Instance().GameNotifications();
  for (int category = 0; SVGText * label : m_NotificationLabels)
    label->SetTextTag(notifications.IsCategoryEnabled(GameNotifications::Category(category++)) ? "On" : "Off");
}

// ---- what the player does ----

bool MenuLayerHUDSettings::OnMenuEvent(int code) {
  PlayerProfile& profile = PlayerProfile::Instance();
  AudioManager& audio = AudioManager::Instance();
  switch (code) {
    case eExit:
      Close();
      return true;
    case eFBlogin:
      SocialNetworkManager::Instance().Login();
      recordOption("FaceBook", "LogIn");
      return true;
    case eFBlogout:
      SocialNetworkManager::Instance().Logout();
      recordOption("FaceBook", "LogOut");
      return true;
    case eSFX:
      audio.MuteSFX(!audio.IsSFXMuted());
      // Read after the change, so the event records the new state: muting sound that was on sends
      // "OFF".
      recordOption("SFX", audio.IsSFXMuted() ? "OFF" : "ON");
      return true;
    case eMusic:
      audio.MuteMusic(!audio.IsMusicMuted());
      recordOption("MUSIC", audio.IsMusicMuted() ? "OFF" : "ON");
      return true;
    case eCredits:
      startPage(Page::Credits);
      return true;
    case eTermsAndConditions:
      Device::OpenAddress(termsAddress());
      return true;
    case eAnalytics:
      profile.SetAnalyticsEnabled(!profile.GetAnalyticsEnabled());
      return true;
    case eBuild:
    case eUpgrade:
    case eCraft:
    case eHarvest:
    case eIdle:
      ToggleNotifications();
      return true;
    case eLanguageSelect:
      // Read while this page is still the current one, before startPage asks for another.
      MenuLayerLanguageSelect::SetPreviousMenu(currentPage());
      startPage(Page::LanguageSelect);
      return true;
    case eMinimalUI:
      profile.SetMinimalUI(!profile.MinimalUI());
      return true;
    default:
      return false;
  }
}

// Every one of the five buttons switches all categories together.
void MenuLayerHUDSettings::ToggleNotifications() {
  GameNotifications& notifications = PlayerProfile::Instance().GameNotifications();
  // The build category alone decides for all. With build on and craft off, a press turns every
  // category off, and the next turns every one on, so a mixed state ends with the first press.
  const bool enable = !notifications.IsCategoryEnabled(GameNotifications::eBuild);
  for (int category = 0; category < GameNotifications::eCount; category++)
    notifications.SetCategoryEnabled(GameNotifications::Category(category), enable);
  UpdateNotificationButtons();
}
