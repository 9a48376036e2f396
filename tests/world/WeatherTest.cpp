/*
 * Checks the seasons, storms and daily damage that the weather manager applies to a village with a
 * single campfire, and the table of campfire levels. Days pass by advancing the clock, while
 * storms run through Pass(), which steps the world and then the weather. The manager is a shared
 * instance, so it is reset before each test of the village.
 */
#include "BuildPaths.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "villagers/VillagersFixture.h"
#include "world/Building.h"
#include "world/CampFire.h"
#include "world/CampFireDatabase.h"
#include "world/WeatherManager.h"

namespace {

class WeatherTest : public VillagersFixture {
 protected:
  static constexpr double kDay = 86400;

  void SetUp() override {
    LoadBuildings(SavedBuilding("CampFire", 14, 4));
    Step(3);
    Weather().Reset();
  }
  static WeatherManager& Weather() { return WeatherManager::Instance(); }
  static std::string Season() { return Weather().GetCurrentSeasonTextTag(); }

  void Pass(float seconds) {
    // Rounds to the nearest whole number of steps, so a small error in the division does not lose
    // one.
    for (int steps = int(seconds / Clock::kStep + .5f); steps > 0; steps--) {
      Step();
      Weather().Process();
    }
  }
  static WeatherPtr MakeStorm(float seconds, float damage) {
    auto storm = std::make_shared<WeatherEvent>();
    storm->m_ID = "Storm1";
    storm->m_IsSpecialEvent = true;
    // Equal limits leave no room for chance, so the storm lasts exactly the time given.
    storm->m_MinTimeSeconds = storm->m_MaxTimeSeconds = seconds;
    storm->m_DamagePerSecond = damage;
    return storm;
  }
};

TEST_F(WeatherTest, TheSeasonChangesEveryThirdDay) {
  EXPECT_EQ(Season(), "Summer");
  Clock::Advance(2 * kDay);
  Pass(1);
  EXPECT_EQ(Season(), "Summer");
  for (const char* next : {"Autumn", "Winter", "Spring"}) {
    // Two days have already passed in summer, so one more completes the third. Later jumps of ten
    // days still bring just one change each, because the missed seasons are not made up for.
    Clock::Advance((Season() == "Summer" ? 1 : 10) * kDay);
    Pass(1);
    EXPECT_EQ(Season(), next);
  }
  EXPECT_EQ(Weather().GetNumSeasonChanges(), 3);
  EXPECT_TRUE(Weather().HasSeasonChangePopupPending());
}

TEST_F(WeatherTest, AStormDamagesOneOrTwoBuildings) {
  const Building& fire = *CampFire::GetInstance();  // the only building that it can damage
  Weather().SetWeather(MakeStorm(10, 2));
  // The two calls stop just before and just after the end of the storm at 10 seconds.
  Pass(9.9f);
  EXPECT_TRUE(Weather().IsWeatherEventActive());
  Pass(.2f);
  EXPECT_FALSE(Weather().IsWeatherEventActive());
  const float lost = fire.GetMaxHP() - fire.GetHP();
  // Ten seconds at 2 points each are 20. A storm hits one or two times, and with a single building
  // both hits fall on the campfire, which makes 40.
  EXPECT_TRUE(std::abs(lost - 20) < .2f || std::abs(lost - 40) < .2f) << "once or twice, not " << lost;
  EXPECT_EQ(StatsManager::Instance().GetStat(StatsManager::StatID_WeatherEventComplete), 1);
}

TEST_F(WeatherTest, AGatheringShortensAStorm) {
  CampFire& fire = *CampFire::GetInstance();
  const auto offers = [&fire](std::string_view id) {
    const auto buttons = fire.GetContextButtons();
    return std::any_of(buttons.begin(), buttons.end(), [id](const auto& button) { return button.m_ID == id; });
  };
  EXPECT_FALSE(offers("GatherAtFire"));
  Weather().SetWeather(MakeStorm(10, 0));
  Pass(.1f);
  EXPECT_TRUE(offers("GatherAtFire"));
  fire.OnContextButton(ContextButton("GatherAtFire", ""));
  EXPECT_TRUE(CampFire::IsGathering());
  EXPECT_TRUE(offers("ReturnToWork"));
  // Only about 5.2 of the 10 seconds have passed, so the storm could not have ended without the
  // gathering.
  Pass(5.1f);
  EXPECT_FALSE(Weather().IsWeatherEventActive());
  EXPECT_FALSE(CampFire::IsGathering()) << "the gathering goes on after the storm";

  // Starts the gathering directly and not with the button. The end of a storm only ends a
  // gathering that the player started with the button.
  fire.SetGatherAtFire(true);  // as the tutorial does
  Weather().SetWeather(MakeStorm(2, 0));
  Pass(3);
  EXPECT_TRUE(CampFire::IsGathering()) << "the storm ended a gathering that the player did not start";
}

TEST_F(WeatherTest, AStormContinuesAfterARestart) {
  Weather().SetWeather("Storm1");
  Pass(5);
  const float left = Weather().GetTimeLeftOfCurrentWeatherEvent();
  Json saved;
  Weather().Serialize(saved);
  // Clears the running storm, so what is found afterwards can only come from the saved data.
  Weather().Unload();
  Weather().DeSerialize(saved);
  ASSERT_TRUE(Weather().GetCurrentWeather());
  EXPECT_EQ(Weather().GetCurrentWeather()->m_ID, "Storm1");
  EXPECT_NEAR(Weather().GetTimeLeftOfCurrentWeatherEvent(), left, .001f);
}

TEST_F(WeatherTest, BuildingsTakeDailyDamageFromACertainLevelOn) {
  const Building& fire = *CampFire::GetInstance();
  const auto loseInADay = [&] {
    // Repairs first, so the loss of each day is measured from full health.
    Building::RepairAllBuildings();
    Clock::Advance(kDay);
    Pass(1);
    return 1 - fire.GetHealthPercent();
  };
  Pass(.1f);
  EXPECT_EQ(loseInADay(), 0);
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(4));
  // At level 4 the day costs 10 percent twice, the second time of the remainder: 1 - 0.81 = 0.19.
  EXPECT_NEAR(loseInADay(), 1 - .9f * .9f, .001f);
}

TEST(CampFireDatabaseTest, FindsTheRowForEachWellbeing) {
  Resources::SetFolder(dataFolder());
  CampFireDatabase& fires = CampFireDatabase::Instance();
  EXPECT_FALSE(fires.GetLevelData(50));
  fires.LoadDatabase();
  // A row starts exactly at its limit: 29 still gives row 0 and 30 gives row 1. A value below zero
  // falls back to the first row.
  for (const auto& [wellbeing, index] : {std::pair{-5.f, 0}, {29.f, 0}, {30.f, 1}, {65.f, 2}, {100.f, 4}})
    EXPECT_EQ(fires.GetLevelData(wellbeing)->m_Index, index) << wellbeing;
}

}  // namespace
