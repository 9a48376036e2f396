#pragma once
#include <array>

#include "Kiv/Menus/MenuLayerQXMenu.h"
#include "quests/alerts/GameNotifications.h"

// The settings page: sound, music, simple view, analytics, reminders, language, the social network, terms and credits.
// Each setting lives in its owner and is saved with the player's profile; this page only switches it.
class MenuLayerHUDSettings : public MenuLayerQXMenu {
 public:
  enum MenuAction {
    eExit = 1301,
    eFBlogin = 1302,
    eFBlogout = 1303,
    eSFX = 1304,
    eMusic = 1305,
    eCredits = 1306,
    eTermsAndConditions = 1307,
    eAnalytics = 1308,
    eBuild = 1310,
    eUpgrade = 1311,
    eCraft = 1312,
    eHarvest = 1313,
    eK7Login = 1314,  // this and the next have no action
    eK7Register = 1315,
    eLanguageSelect = 1316,
    eMinimalUI = 1317,
    eIdle = 1399
  };

  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  void Close();

 private:
  // The two faces of a switch, of which one is visible.
  struct Switch {
    SVGEntity *m_On = nullptr, *m_Off = nullptr;
    void Show(bool isOn) const;
  };

  void FitLabels();
  void ArrangeSwitches();
  void ArrangeLinks();
  void UpdateSocialButtons();
  void UpdateSwitches();
  void UpdateNotificationButtons();

  bool OnMenuEvent(int code) override;
  void ToggleNotifications();

  bool m_IsLoggedIn = false, m_RefreshUserName = true;
  SVGEntity *m_FBLogin = nullptr, *m_FBLogout = nullptr;
  SVGText *m_FBUsername = nullptr, *m_VersionText = nullptr;
  Switch m_Music, m_SFX, m_MinimalUI, m_Analytics;
  std::array<SVGText*, GameNotifications::eCount> m_NotificationLabels{};  // by category
  SVGEntity* m_K7Mail = nullptr;
  SVGImage* m_Flag = nullptr;
  SVGEntity *m_SocialLink = nullptr, *m_TermsLink = nullptr, *m_CreditsLink = nullptr;
};
