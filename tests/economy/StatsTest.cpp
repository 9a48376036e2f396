/*
 * Covers the wellbeing score, the counters of events and the time played per day. SetUp gives the
 * score simple bands and bonuses, so that each part of it can be told apart by its size. The score
 * is computed on demand by WellBeing, while the counters change through calls to the shared
 * manager and the time played follows from the game clock.
 */
#include "core/framework/time/GameClock.h"
#include "economy/EconomyFixture.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "world/Building.h"
#include "world/CampFire.h"

namespace {

using Person = PeopleManager::Person;

class StatsTest : public EconomyFixture {
 protected:
  void SetUp() override {
    EconomyFixture::SetUp();
    auto& settings = SettingsDatabase::Instance();
    // These are the lower limits of the bands, as a share of all villagers, and the moods below
    // are what each band adds to the score.
    const char* busy[] = {"0", "0.2", "0.4", "0.8", "1"};
    const char* moods[] = {"-10", "-5", "0", "5", "10"};
    for (int i = 0; i < 5; i++) {
      settings.SetSetting("WB_ALLOCATED_PEOPLE_PERCENT_BAND_" + std::to_string(i), busy[i]);
      settings.SetSetting("WB_ALLOCATED_PEOPLE_MODIFIER_BAND_" + std::to_string(i), moods[i]);
      // Repairs add nothing, so that the steps measured in the tests come from the share of people
      // at work.
      settings.SetSetting("WB_REPAIR_MODIFIER_BAND_" + std::to_string(i), "0");
    }
    settings.SetSetting("WB_PEOPLE_BLOCKED_MODIFIER_PER_PERSON", "-100");
    settings.SetSetting("WB_GATHER_AT_FIRE_BONUS", "1000");
    settings.SetSetting("WB_LEVEL_UP_BONUS_MODIFIER", "7");
    settings.SetSetting("WB_LEVEL_UP_BONUS_SECONDS", "60");
    m_stats.DeSerialize({});
  }
  // With the default of 0 the score is computed anew while no time passes for the running bonuses.
  float WellBeing(float elapsed = 0) {
    m_stats.CalculateWellBeing(elapsed);
    return m_stats.GetWellBeing();
  }
  StatsManager& m_stats = StatsManager::Instance();
};

TEST_F(StatsTest, WellbeingDependsOnWorkTheCampFireAndDestroyedBuildings) {
  LoadBuildings(SavedBuilding("CampFire", 14, 4) + "," + SavedBuilding("Workshop", 16, 14));
  Step(2);
  Building* shop = World().FindBuildingByID("Workshop");
  ASSERT_TRUE(shop);
  const float idle = WellBeing();
  // Nobody at work gives -10. One of five reaches the band at 0.2 with -5, which is 5 above idle.
  // Two give 0.4 and three give 0.6, both in the band with 0, hence 10 twice; four and five give
  // 15 and 20.
  const float steps[] = {5, 10, 10, 15, 20};  // from one villager at work to all five
  for (float step : steps) {
    Villagers().AllocatePeople(1, shop, step == 20 ? Person::eRepair : Person::eCrafting);
    EXPECT_FLOAT_EQ(WellBeing() - idle, step);
  }
  shop->ApplyDamage(1000000);
  Step();
  ASSERT_TRUE(shop->IsDestroyed());
  EXPECT_FLOAT_EQ(WellBeing() - idle, 20 - 400) << "four are blocked, the fifth repairs the building";
  CampFire::GetInstance()->SetGatherAtFire(true);
  // While the villagers gather, neither the 20 for work nor the 400 for blocked people counts; the
  // bonus is added to the idle score.
  EXPECT_FLOAT_EQ(WellBeing() - idle, 1000);
}

TEST_F(StatsTest, BonusesOfEventsExpire) {
  const float before = WellBeing();
  // Equal bonuses add up, 2 * 7 = 14, and each lasts 60 seconds.
  for (int i = 0; i < 2; i++) m_stats.OnWellBeingEvent(StatsManager::eLevelUp);
  EXPECT_FLOAT_EQ(WellBeing(59), before + 14);
  EXPECT_FLOAT_EQ(WellBeing(1), before + 14) << "it still counts in the step in which it expires";
  EXPECT_FLOAT_EQ(WellBeing(1), before);
  EXPECT_EQ(m_stats.GetStat("LevelUp"), 2);
}

TEST_F(StatsTest, ADressAndAHatMakeAnOutfit) {
  const struct {
    const char* made;
    float outfits;
  } pieces[] = {
      {"CeremonialDress", 0}, {"CeremonialHat", 1}, {"CeremonialHat", 1}, {"CeremonialDress", 2}, {"Rope", 2}};
  // The outfits are the smaller of the two counts: a second hat changes nothing until a second
  // dress is made.
  for (const auto& [made, outfits] : pieces) {
    m_stats.AddToCraftedStat(made, 1, {});
    EXPECT_EQ(m_stats.GetStat("Crafted_CeremonialOutfit"), outfits);
  }
  EXPECT_EQ(m_stats.GetStat("Crafted_Rope"), 0);
}

TEST_F(StatsTest, CountersAreSavedAndANewGameBeginsAtZero) {
  const Ref<Building> shed = World().SpawnBuilding("ToolShed", {14, 0, 4});
  // One call with a building raises two counters, the total and the one with the ID of the
  // building as a suffix.
  m_stats.AddToStat("UpgradeComplete", 2, shed);
  Json saved = Json::Object();
  m_stats.Serialize(saved);
  // Both resets come before loading, so that the values read afterwards can only stem from the
  // saved data.
  m_stats.Reset();
  m_stats.ResetByBuilding();
  EXPECT_EQ(m_stats.GetStat("UpgradeComplete") + m_stats.GetStat("UpgradeComplete_ToolShed"), 0);

  m_stats.DeSerialize(saved);
  EXPECT_EQ(m_stats.GetStat("UpgradeComplete"), 2);
  EXPECT_EQ(m_stats.GetStat("UpgradeComplete_ToolShed"), 2);
  // Counters of the session are not restored from a save.
  EXPECT_EQ(m_stats.GetThisSesssionStat("UpgradeComplete"), 0);
  // Damaged data must leave the counters that were loaded before as they are.
  for (const char* damaged : {R"({"NumericStatsKeys":["UpgradeComplete"],"NumericStatsValues":7})", "[]",
                              R"({"NumericStatsByBuildingId":[1],"SecondsPlayedToday":"x"})"}) {
    m_stats.DeSerialize(Json::Parse(damaged));
    EXPECT_EQ(m_stats.GetStat("UpgradeComplete"), 2) << damaged;
  }
}

TEST_F(StatsTest, TimePlayedIsCountedPerDay) {
  // Starting just after midnight keeps the three jumps of 100 seconds within one day. The first
  // Process takes up this jump, so that it is not part of the 300.
  GameClock::FastForwardTime(GameClock::GetTimeLeftCurrentGameDay());  // just past midnight
  GameClock::EndFrame();
  m_stats.Process();
  for (int i = 0; i < 3; i++) {
    GameClock::FastForwardTime(100);
    GameClock::EndFrame();
    m_stats.Process();
  }
  EXPECT_EQ(m_stats.GetTimePlayedToday(), 300);
  // A whole day crosses midnight once; counted on from the day before, the result would be 86700.
  GameClock::FastForwardTime(86400);
  GameClock::EndFrame();
  m_stats.Process();
  EXPECT_EQ(m_stats.GetTimePlayedToday(), 86400) << "the seconds of the day before are not included";
}

}  // namespace
