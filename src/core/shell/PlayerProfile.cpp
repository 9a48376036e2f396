#include "core/shell/PlayerProfile.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/shell/GameWorld.h"
#include "core/shell/SaveMonitor.h"
#include "economy/Economy.h"
#include "economy/PopupGate.h"
#include "economy/SettingsDatabase.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/files/Json.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "screens/shared/MenuLayerMessage.h"
#include "services/audio/AudioManager.h"
#include "services/platform/MobilePlatform.h"
#include "services/purchases/IAPManager.h"
#include "services/social/SocialNetworkManager.h"
#include "world/WeatherManager.h"

PlayerProfile& PlayerProfile::Instance() {
  static PlayerProfile instance;
  return instance;
}

PlayerProfile::PlayerProfile() {
  SetVersionString("");
  auto& menu = Kiv::DebugMenu::Instance();
  menu.AddDebugMenuItem("ONLINE/RATEAPP", "SHOW PRE RATE", [this] { ShowPreRateAppPopup(); });
  menu.AddDebugMenuItem("ONLINE/RATEAPP", "RESET RESPONSE", [this] { ResetRateApp(); });
  menu.AddDebugMenuItem("ONLINE", "RESET CROSSPROMOTION", [this] { m_CrossPromotionUsed = false; });
}

void PlayerProfile::Process() { GameClock::EndFrame(); }

// ---- language ----

// For each language: its name in the saved profile, its column in the dictionary, its flag and its code on the device.
// Four columns still have the names of languages that they held in the past, such as "chinese" for Portuguese. Content
// servers and older copies of the dictionary use the same names, so they must not change.
struct LanguageRow {
  const char *savedName, *column, *flag, *deviceCode;
};
static constexpr std::array<LanguageRow, PlayerProfile::eNotSet + 1> kLanguages{{
    {"eEnglish", "english", "Language_English.png", "en"},
    {"eFrench", "french", "Language_French.png", "fr"},
    {"eItalian", "italian", "Language_Italian.png", "it"},
    {"eGerman", "german", "Language_German.png", "de"},
    {"eSpanish", "spanish", "Language_Spanish.png", "es"},
    {"ePortuguese", "chinese", "Language_Portuguese.png", "pt"},
    {"eBrazilianPortuguese", "chinese", "Language_Brazilian.png", ""},
    {"eTurkish", "korean", "Language_Turkish.png", "tr"},
    {"eRussian", "japanese", "Language_Russian.png", "ru"},
    {"eArabic", "portuguese", "Language_Arabic.png", "ar"},
    {"eNotSet", "english", "Language_English.png", ""},
}};

static PlayerProfile::Language findLanguage(const char* LanguageRow::* name, std::string_view wanted,
                                            PlayerProfile::Language otherwise) {
  for (size_t i = 0; i < kLanguages.size(); i++)
    if (!wanted.empty() && kLanguages[i].*name == wanted) return PlayerProfile::Language(i);
  return otherwise;
}

void PlayerProfile::AutoDetectLanguage() {
  if (m_UserLanguage == eNotSet) {
    const std::string device = Device::GetLanguage();
    m_UserLanguage = findLanguage(&LanguageRow::deviceCode, device, eNotSet);
    Kiv::Debug::Log("Language determined from device: ", device);
    Kiv::Debug::Log("Language mapped to: ", kLanguages[m_UserLanguage].savedName);
  } else {
    Kiv::Debug::Log("Language determined from Player Profile: ", kLanguages[m_UserLanguage].savedName);
  }
  SetLangauge(m_UserLanguage);
}

void PlayerProfile::SetLangauge(Language language) {
  m_UserLanguage = language;
  DictionaryManager* dictionaries = DictionaryManager::Instance();
  if (DictionaryResource* dictionary = dictionaries ? dictionaries->GetDictionary() : nullptr)
    dictionary->SetLanguage(kLanguages[language].column);
  if (MenuRoot* menus = MenuRoot::Instance()) menus->TouchAllSVG();
}

const char* PlayerProfile::GetLanguageFlag() const { return kLanguages[m_UserLanguage].flag; }

// ---- popups that wait until the player is idle ----

bool PlayerProfile::IsSafeToShowPopup() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded() || WeatherManager::Instance().HasSeasonChangePopupPending() ||
      world->ShouldShowLoading())
    return false;
  // The opening has to ask for the language first. A village past its opening never asks.
  if (m_UserLanguage == eNotSet && !QuestManager::Instance().IsTutorialQuestComplete("TutorialIntro")) return false;
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  const MenuRoot* menus = MenuRoot::Instance();
  return loadScreen && loadScreen->IsFullyHidden() && menus && !menus->IsPopupQueued() &&
         MenuLayerMessage::GetMessageQueueCount() == 0 && !*whatBlocksPopups({Page::HUD});
}

void PlayerProfile::ProcessIAPWarning() {
  if (!m_HasSeenIAPWarning && IsSafeToShowPopup()) ShowIapWarningPopup();
}

void PlayerProfile::ShowIapWarningPopup() {
  const bool hasStore = IAPManager::IsStorePresent();
  PopupData warning("IAPWarning_Title", hasStore ? "IAPWarning_Android" : "IAPWarning_NoStore");
  if (hasStore) warning.m_MessageFontSize = 40;
  warning.AddOption("OK", [this](PopupData&) { SetSeenIapWarning(); });
  queuePopup(std::move(warning));
}

void PlayerProfile::ProcessSeasonalMessages() {
  constexpr float kIdleTime = 0.3f;  // seconds before the next message
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const int today = GetGameDay();
  if (m_SeasonalMessagesLastGameDay == today ||
      Economy::Instance().XpLevelTruncated() < settings.GetIntSetting("SEASONAL_MESSAGE_MIN_XP_LEVEL"))
    return;
  if (!IsSafeToShowPopup()) {
    m_SeasonalMessageDelay = kIdleTime;
    return;
  }
  m_SeasonalMessageDelay -= Clock::GetDelta();
  if (m_SeasonalMessageDelay > 0) return;
  for (const auto& message : settings.GetSeasonalPopups()) {
    const auto seen = std::find(m_SeenSeasonalPopups.begin(), m_SeenSeasonalPopups.end(), message.m_ID);
    const bool isSeen = seen != m_SeenSeasonalPopups.end();
    if (message.IsWithinDateRange() && !isSeen) {
      m_SeenSeasonalPopups.push_back(message.m_ID);
      queueNotice(message.m_Title, message.m_Body);
      return;
    }
    if (!message.IsWithinDateRange() && isSeen)
      m_SeenSeasonalPopups.erase(seen);  // so that it is shown again next year
  }
  m_SeasonalMessagesLastGameDay = today;
}

void PlayerProfile::ProcessNotificationRegistration() {
  if (!m_ShouldProcessNotificationRegistration) return;
  if (m_HasSeenNotificationPopup) {
    OnNotificationPopupSeen();
  } else if (m_HasSeenIAPWarning && Economy::Instance().XpLevelTruncated() > 1 && IsSafeToShowPopup()) {
    m_ShouldProcessNotificationRegistration = false;  // a player who presses Escape is asked again after the next start
    queueQuestion("NotificationRegistrationTitle", "NotificationRegistration",
                  {{"Continue", [this](PopupData&) { OnNotificationPopupSeen(); }}});
  }
}

void PlayerProfile::OnNotificationPopupSeen() {
  m_HasSeenNotificationPopup = true;
  m_ShouldProcessNotificationRegistration = false;
  m_GameNotifications.RegisterNotifications();
}

// ---- asking for a rating ----

// The address of the game's page in the app store; "" if the settings have none.
static std::string appPageAddress() {
  const auto vendor = MobilePlatform::GetCurrentVendor();
  const char* setting = vendor == MobilePlatform::eApple    ? "RATE_APP_URL_APPLE"
                        : vendor == MobilePlatform::eGoogle ? "RATE_APP_URL_GOOGLE"
                        : vendor == MobilePlatform::eAmazon ? "RATE_APP_URL_AMAZON"
                                                            : "RATE_APP_URL_OTHER";
  return SettingsDatabase::Instance().GetStringSetting(setting);
}

void PlayerProfile::RequestRateApp() {
  m_RateAppTimer = 10;
  if (m_RateAppState == eIdle) m_RateAppState = eQueued;
}

void PlayerProfile::ProcessRateApp() {
  if (m_RateAppState != eQueued || !m_HasSeenIAPWarning || !IsSafeToShowPopup()) {
    m_RateAppTimer = 5;
    return;
  }
  m_RateAppTimer -= Clock::GetDelta();
  if (m_RateAppTimer >= 0 || !QuestManager::Instance().IsTutorialQuestComplete("TutorialWeatherEvents")) return;
  m_RateAppState = eIdle;
  if (!appPageAddress().empty()) ShowPreRateAppPopup();
}

void PlayerProfile::ShowPreRateAppPopup() {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->ShowPopup(Popup::RateApp);
  if (Kiv::DebugMenu::Instance().IsOpen()) Kiv::DebugMenu::Instance().Close();
}

void PlayerProfile::OpenAppPage() {
  Device::OpenAddress(appPageAddress());
  m_RateAppState = eComplete;
}

void PlayerProfile::RateAppConfirm() { OpenAppPage(); }
void PlayerProfile::RateAppRemindLater() { m_RateAppState = eIdle; }
void PlayerProfile::RateAppNever() { m_RateAppState = eDisabled; }
void PlayerProfile::ResetRateApp() { m_RateAppState = eIdle; }

void PlayerProfile::ShowOLDRateAppPopup() {
  queueQuestion("RateAppTitle", "RateAppDesc",
                {{"DontAskMeAgain", [this](PopupData&) { RateAppNever(); }},
                 {"RemindMeLater", [this](PopupData&) { RateAppRemindLater(); }},
                 {"RateAppYes", [this](PopupData&) { RateAppConfirm(); }, PopupData::kGreenButton}});
}

// ---- account mail ----

bool PlayerProfile::IsK7LoginAvailable() const {
  return SettingsDatabase::Instance().GetBoolSetting("K7_LOGON_ENABLED") && !m_K7MailLoggedIn &&
         toLower(IAPManager::Instance().GetCurrencyLocale()) == "gbp";
}

void PlayerProfile::SetLoggedIntoK7Mail() {
  if (m_K7MailLoggedIn) return;
  m_K7MailLoggedIn = true;
  ResourceBundle reward;
  reward.m_Premium = SettingsDatabase::Instance().GetIntSetting("K7_LOGIN_PREMIUM_REWARD");
  queueNotice("K7Mail", phraseWith("K7ThanksMsg", {std::to_string(reward.m_Premium)}));
  Economy::Instance().AwardResources(reward, false);
}

// ---- saving ----

std::string PlayerProfile::GetSavePath() const {
  return Device::GetSaveFolder() + "/Kestrow" + m_VersionString + ".dat";
}

bool PlayerProfile::Save() {
  return SaveMonitor::Instance().Record(GetSavePath(), Device::ClaimSaveFolder() && SaveGame::Save());
}

void PlayerProfile::Serialize(Json& saveData) {
  if (WeatherManager::IsInstanced()) {
    m_LastBootedSeason = WeatherManager::Instance().GetCurrentSeason();
    m_LastBootedGameDay = GetGameDay();
  }
  Json social = Json::Object(), seen = Json::Array();
  SocialNetworkManager::Instance().Serialize(social);
  for (const std::string& id : m_SeenSeasonalPopups) seen.Add(id);
  saveData.Set("UserName", m_UserName);
  saveData.Set("TimeOffset", GameClock::GetTimeOffset());
  saveData.Set(SaveGameFormat::GetOptimisedID("FbData"), std::move(social));
  saveData.Set("MuteMusic", AudioManager::Instance().IsMusicMuted());
  saveData.Set("MuteSFX", AudioManager::Instance().IsSFXMuted());
  saveData.Set("RateAppState", int(m_RateAppState));
  saveData.Set("Analytics", m_AnalyticsEnabled);
  saveData.Set("K7Mail", m_K7MailLoggedIn);
  saveData.Set("usrLang", kLanguages[m_UserLanguage].savedName);
  saveData.Set("seenIap", m_HasSeenIAPWarning);
  saveData.Set("LastBootedSeason", int(m_LastBootedSeason));
  saveData.Set("LastBootedGameDay", m_LastBootedGameDay);
  saveData.Set("CrossPromotionUsedRQD", m_CrossPromotionUsed);
  saveData.Set("SeenNotice", m_HasSeenNotificationPopup);
  saveData.Set("SeenSeasonalPopups", std::move(seen));
  saveData.Set("MinimalUI", m_MinimalUIMode);
  m_GameNotifications.Serialize(saveData);
}

void PlayerProfile::DeSerialize(const Json& saveData) {
  m_UserName = saveData["UserName"].AsText();
  m_MinimalUIMode = saveData["MinimalUI"].AsBool(m_MinimalUIMode);
  if (const Json& seen = saveData["SeenSeasonalPopups"]; seen.IsArray()) {
    m_SeenSeasonalPopups.clear();
    for (const auto& [name, id] : seen.Members()) m_SeenSeasonalPopups.push_back(id.AsText());
  }
  LoadBootSeason(saveData);
  m_K7MailLoggedIn = saveData["K7Mail"].AsBool(m_K7MailLoggedIn);
  m_AnalyticsEnabled = saveData["Analytics"].AsBool(m_AnalyticsEnabled);
  m_RateAppState = RateAppState(std::clamp(saveData["RateAppState"].AsInt(m_RateAppState), int(eIdle), int(eDisabled)));
  constexpr int64_t kFarthest = int64_t(100) * 365 * 86400;  // a century; larger offsets come from a damaged file
  GameClock::SetTimeOffset(
      std::clamp(saveData["TimeOffset"].AsInt64(GameClock::GetTimeOffset()), -kFarthest, kFarthest));
  SocialNetworkManager::Instance().DeSerialize(SaveGameFormat::GetProperty(saveData, "FbData"));
  AudioManager& audio = AudioManager::Instance();
  audio.MuteMusic(saveData["MuteMusic"].AsBool(audio.IsMusicMuted()));
  audio.MuteSFX(saveData["MuteSFX"].AsBool(audio.IsSFXMuted()));
  m_UserLanguage = findLanguage(&LanguageRow::savedName, saveData["usrLang"].AsText(), m_UserLanguage);
  m_HasSeenIAPWarning = saveData["seenIap"].AsBool(m_HasSeenIAPWarning);
  m_HasSeenNotificationPopup = saveData["SeenNotice"].AsBool(m_HasSeenNotificationPopup);
  m_CrossPromotionUsed = saveData["CrossPromotionUsedRQD"].AsBool(m_CrossPromotionUsed);
  m_GameNotifications.DeSerialize(saveData);
}

// The load screen shows a season before the village is loaded: that of the last visit or, after a long absence, the
// next.
void PlayerProfile::LoadBootSeason(const Json& saveData) {
  const int season = saveData["LastBootedSeason"].AsInt(int(m_LastBootedSeason));
  const bool isSeason = season >= int(Season::eSpring) && season <= int(Season::eWinter);
  m_LastBootedSeason = isSeason ? Season(season) : Season::eSpring;
  m_LastBootedGameDay = saveData["LastBootedGameDay"].AsInt(m_LastBootedGameDay);
  if (m_LastBootedGameDay <= 0) return;
  const int today = GetGameDay(), away = today - std::exchange(m_LastBootedGameDay, today);
  if (away > 2) m_LastBootedSeason = seasonAfter(m_LastBootedSeason);
}
