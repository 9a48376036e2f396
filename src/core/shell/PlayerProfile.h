#pragma once
#include <string>
#include <vector>

#include "core/framework/data/SaveGame.h"
#include "core/framework/time/GameClock.h"
#include "quests/alerts/GameNotifications.h"
#include "world/Season.h"

// Data that belongs to the player rather than to the village: language, sound, consents and the offset of the game
// clock. It also shows the popups that wait until the player is idle.
class PlayerProfile : public SaveGame {
 public:
  enum Language {
    eEnglish = 0,
    eFrench = 1,
    eItalian = 2,
    eGerman = 3,
    eSpanish = 4,
    ePortuguese = 5,
    eBrazilianPortuguese = 6,
    eTurkish = 7,
    eRussian = 8,
    eArabic = 9,
    eNotSet = 10
  };
  enum RateAppState { eIdle = 0, eQueued = 1, eComplete = 2, eDisabled = 3 };

  static PlayerProfile& Instance();

  // ---- the game clock: whole seconds, constant during a frame ----
  int64_t GetGameTime() { return GameClock::GetGameTime(); }
  int GetGameDay() { return int(GameClock::GetGameDay()); }
  int GetTimeLeftCurrentGameDay() { return GameClock::GetTimeLeftCurrentGameDay(); }
  void FastForwardTime(int64_t seconds) { GameClock::FastForwardTime(seconds); }
  void Process();  // called last in a frame; the next one then reads the clock again

  // ---- language ----
  void AutoDetectLanguage();
  void SetLangauge(Language language);
  Language GetLanguage() const { return m_UserLanguage; }
  const char* GetLanguageFlag() const;

  // ---- popups that wait until the player is idle ----
  bool IsSafeToShowPopup();
  void ProcessIAPWarning();
  void ShowIapWarningPopup();
  void SetSeenIapWarning() { m_HasSeenIAPWarning = true; }
  bool HasSeenIAPWarning() const { return m_HasSeenIAPWarning; }
  void ProcessSeasonalMessages();
  void RequestRateApp();
  void ProcessRateApp();
  void ShowPreRateAppPopup();
  void RateAppConfirm();
  void OpenAppPage();
  void RateAppRemindLater();
  void RateAppNever();
  void ResetRateApp();
  void ShowOLDRateAppPopup();
  RateAppState GetRateAppState() const { return m_RateAppState; }
  void SetShouldProcessNotificationPopup(bool should) { m_ShouldProcessNotificationRegistration = should; }
  void ProcessNotificationRegistration();
  void OnNotificationPopupSeen();
  bool IsK7LoginAvailable() const;
  void SetLoggedIntoK7Mail();
  void ResetK7MailLogin() { m_K7MailLoggedIn = false; }

  // ---- switches ----
  void SetAnalyticsEnabled(bool enabled) { m_AnalyticsEnabled = enabled; }
  bool GetAnalyticsEnabled() const { return m_AnalyticsEnabled; }
  bool MinimalUI() const { return m_MinimalUIMode; }
  void SetMinimalUI(bool minimal) { m_MinimalUIMode = minimal; }
  bool CrossPromotionUsed() const { return m_CrossPromotionUsed; }
  void SetCrossPromotionUsed(bool used) { m_CrossPromotionUsed = used; }
  Season GetBootSeason() const { return m_LastBootedSeason; }
  const std::string& UserName() const { return m_UserName; }
  void SetUserName(const std::string& name) { m_UserName = name; }
  ::GameNotifications& GameNotifications() { return m_GameNotifications; }

  bool Save() override;
  void Serialize(Json& saveData) override;
  void DeSerialize(const Json& saveData) override;
  void Reset() override {}
  std::string GetSavePath() const override;

 private:
  PlayerProfile();
  void LoadBootSeason(const Json& saveData);

  float m_SeasonalMessageDelay = 0.3f;
  bool m_CrossPromotionUsed = false;
  int m_SeasonalMessagesLastGameDay = -1;
  std::vector<std::string> m_SeenSeasonalPopups;
  bool m_AnalyticsEnabled = true;
  RateAppState m_RateAppState = eIdle;
  std::string m_UserName;
  float m_RateAppTimer = 1;
  ::GameNotifications m_GameNotifications;
  bool m_K7MailLoggedIn = false;
  Language m_UserLanguage = eNotSet;
  bool m_HasSeenIAPWarning = false;
  Season m_LastBootedSeason = Season::eSpring;
  int m_LastBootedGameDay = -1;
  bool m_HasSeenNotificationPopup = false, m_ShouldProcessNotificationRegistration = false, m_MinimalUIMode = false;
};
