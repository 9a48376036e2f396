#include <filesystem>
#include <gtest/gtest.h>

#include "core/framework/data/MD5TextFile.h"
#include "core/shell/PlayerProfile.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "world/WeatherManager.h"

namespace {

using Weather = WeatherManager;

struct PlayerProfileTest : testing::Test {
  PlayerProfileTest() {
    const std::string folder = testing::TempDir() + "PlayerProfileTest" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    Device::SetSaveFolder(folder);
    Clock::SetManual(true);
    Clock::SetDate(fromCalendar({2024, 6, 1, 12}));
  }
  void Load(const std::string& payload) {
    MD5TextFile().WriteData(payload, m_profile.GetSavePath());
    m_profile.Load();
  }
  Json Saved() {
    Json saved = Json::Object();
    m_profile.Serialize(saved);
    return saved;
  }
  PlayerProfile& m_profile = PlayerProfile::Instance();
};

TEST_F(PlayerProfileTest, IsRestored) {
  m_profile.SetUserName("Ada");
  m_profile.SetMinimalUI(true);
  m_profile.SetLangauge(PlayerProfile::eBrazilianPortuguese);
  m_profile.RateAppNever();
  const int64_t time = m_profile.GetGameTime();
  m_profile.FastForwardTime(3600);
  ASSERT_TRUE(m_profile.Save());
  const Json saved = Saved();

  m_profile.SetUserName("");
  m_profile.SetMinimalUI(false);
  m_profile.SetLangauge(PlayerProfile::eGerman);
  m_profile.ResetRateApp();
  m_profile.FastForwardTime(-3600);
  m_profile.Load();
  EXPECT_EQ(Saved(), saved);
  EXPECT_EQ(m_profile.GetGameTime(), time + 3600);
  EXPECT_STREQ(m_profile.GetLanguageFlag(), "Language_Brazilian.png");
  m_profile.RequestRateApp();
  EXPECT_EQ(m_profile.GetRateAppState(), PlayerProfile::eDisabled) << "a refusal is final";
}

TEST_F(PlayerProfileTest, TheLoadScreenShowsTheNextSeasonAfterALongAbsence) {
  const int today = m_profile.GetGameDay();
  constexpr struct {
    int daysAway, saved, shown;
  } kCases[] = {{0, 2, 2}, {2, 3, 3}, {3, 3, 0}, {400, 1, 2}, {-5, 1, 1}, {0, 4, 0}, {0, -1, 0}};
  for (const auto& [daysAway, saved, shown] : kCases) {
    Load(Json::Object().Set("LastBootedGameDay", today - daysAway).Set("LastBootedSeason", saved).Write());
    EXPECT_EQ(m_profile.GetBootSeason(), Season(shown)) << daysAway << " days after season " << saved;
  }
}

TEST_F(PlayerProfileTest, IgnoresInvalidValues) {
  m_profile.SetLangauge(PlayerProfile::eFrench);
  const Json before = Saved();
  for (const char* payload : {"[]", "7", "{", "\"text\""}) {
    Load(payload);
    EXPECT_EQ(Saved(), before) << payload;
  }
  for (const char* nonsense : {"null", "[]", "{}", "\"eKlingon\"", "[[],{},null]"}) {
    Json hostile = Json::Object();
    for (const auto& [name, value] : before.Members()) hostile.Set(name.AsText(), Json::Parse(nonsense));
    Load(hostile.Write());
    EXPECT_EQ(m_profile.GetLanguage(), PlayerProfile::eFrench) << nonsense;
  }
  Load(R"({"TimeOffset":9223372036854775807,"LastBootedGameDay":-2147483648,"RateAppState":77})");
  EXPECT_GT(m_profile.GetGameTime(), 0);
  EXPECT_GT(m_profile.GetGameDay(), 0);
}

}  // namespace
