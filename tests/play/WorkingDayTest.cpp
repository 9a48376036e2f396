#include <algorithm>
#include <sys/wait.h>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/StatsManager.h"
#include "play/RulesBot.h"
#include "play/Village.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/states/CharacterStateCelebrate.h"
#include "villagers/work/HarvestableBuilding.h"

namespace {

constexpr double kMinute = 60, kHour = 60 * kMinute;

class WorkingDay : public Village {
 protected:
  void Play(RulesBot& settler, double seconds) {
    constexpr double kPause = 5;
    for (double passed = 0; passed < seconds; passed += kPause) {
      Pass(kPause);
      settler.LookIn();
    }
  }
  bool Load(const char* world) {
    World().LoadWorldFromResources(world);
    return WaitForVillage();
  }

  // Nothing new is begun; what goes on comes to its end. Who is still busy after that is stuck.
  void Finish(RulesBot& settler) {
    const auto isIdle = [this] {
      for (const auto& person : World().GetPeopleManager().GetAllPeople())
        if (person->IsAllocated()) return false;
      return true;
    };
    for (int look = 0; look < 200 && !isIdle(); look++) {
      look % 40 == 39 ? Skip(kHour) : Pass(5);
      const GameWorld::Buildings ready = World().GetHarvestableBuildings();
      for (const auto& building : ready)
        if (building) building->Harvest();
      settler.TakeIn();
    }
    for (const auto& person : World().GetPeopleManager().GetAllPeople()) {
      const Building* work = person->GetAllocatedBuilding().Get();
      EXPECT_FALSE(person->IsAllocated()) << person->Name() << " is stuck at " << (work ? work->GetDatabaseID() : "?")
                                          << " with " << person->GetCarryingResourceID();
    }
  }

  // What work has yielded since `before` is what came home, neither more nor less.
  using Yields = std::map<std::string, int>;
  static Yields GetYields() {
    Yields yields;
    for (const auto& [id, amount] : Economy::Instance().GetAllResources())
      yields[id] = int(StatsManager::Instance().GetResourceCollectedStat(id));
    return yields;
  }
  static void CheckBooks(const RulesBot& settler, const Yields& before) {
    EXPECT_EQ(settler.GetLost(), 0);
    Yields expected = settler.GetFound(), brought = settler.GetBroughtHome();
    for (const auto& [id, amount] : GetYields()) {
      const auto earlier = before.find(id);
      expected[id] += amount - (earlier == before.end() ? 0 : earlier->second);
    }
    std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
    std::erase_if(brought, [](const auto& entry) { return entry.second == 0; });
    EXPECT_EQ(brought, expected);
  }
};

TEST_F(WorkingDay, TurnsABeachIntoACamp) {
  ASSERT_TRUE(Start());
  const Yields before = GetYields();
  RulesBot settler({{"CampFire", 14, 4}, {"Workshop", 19, 12}, {"Shelter1", 9.5f, 18}, {"Kitchen", 9, 9}});
  const auto isCamp = [&] { return settler.GetDeeds().built == 4 && Economy::Instance().XpLevelTruncated() >= 3; };
  for (int minute = 0; minute < 60 && !isCamp(); minute++) Play(settler, kMinute);
  EXPECT_EQ(settler.GetDeeds().built, 4);
  EXPECT_GE(Economy::Instance().XpLevelTruncated(), 3);

  // Everybody drops everything for a celebration, and picks it up again.
  AICharacter::SetGlobalCelebration(true);
  Pass(2);
  for (const auto& person : World().GetPeopleManager().GetAllPeople())
    EXPECT_TRUE(person->GetAICharacter()->GetStateMachine()->IsIn<CharacterStateCelebrate>());
  AICharacter::SetGlobalCelebration(false);
  Play(settler, 2 * kMinute);
  Finish(settler);
  CheckBooks(settler, before);
}

using LongWorkingDay = WorkingDay;  // suites whose names begin with "Long" are left out under the sanitizers

TEST_F(LongWorkingDay, KeepsAVillageBusyWhetherThePlayerWatchesOrNot) {
  ASSERT_TRUE(Start());
  ASSERT_TRUE(Load("Levels/MidGame"));
  const Yields before = GetYields();
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(19));
  const ResourceBundle largerLoom(*EconomyDatabase::Instance().GetEntry("Loom", 2), false);
  RulesBot settler({});
  Play(settler, 40 * kMinute);
  for (int visit = 0; visit < 20; visit++) {
    std::map<std::string, int> left;
    for (const auto& building : World().GetAllBuildings())
      if (const auto* work = dynamic_cast<HarvestableBuilding*>(building.Get()); work && work->IsHarvesting())
        left[work->GetDatabaseID()] = work->GetHarvestTimeLeft();
    // The player has saved up for the loom, and for a voyage.
    if (settler.GetDeeds().upgraded == 0) Economy::Instance().AwardResources(largerLoom, false);
    if (BoatHouse& house = *BoatHouse::Instance(); settler.GetDeeds().voyages == 0)
      Economy::Instance().AwardResources(house.GetExpeditionData()->m_Data->m_Costs, false);
    const int away = int(visit % 4 == 0 ? kHour : (visit % 3 + 1) * 5 * kMinute);
    Skip(away);
    for (const auto& [id, seconds] : left) {
      const auto* work = dynamic_cast<HarvestableBuilding*>(World().FindBuildingByID(id));
      EXPECT_NEAR(work->GetHarvestTimeLeft(), std::max(seconds - away, 0), 2) << id << " after " << away;
    }
    Play(settler, kMinute);
  }
  const RulesBot::Deeds& deeds = settler.GetDeeds();
  EXPECT_GT(deeds.upgraded, 0);
  EXPECT_GT(deeds.harvested, 0);
  EXPECT_GT(deeds.crafted, 0);
  EXPECT_GT(deeds.foraged, 0);
  EXPECT_GT(deeds.fished, 0);
  EXPECT_GT(deeds.voyages, 0);
  Finish(settler);
  CheckBooks(settler, before);
}

TEST_F(WorkingDay, IsUnderWayInThePreparedVillages) {
  ASSERT_TRUE(Start());
  for (const char* world : {"Levels/EarlyGame", "Levels/MidGame", "Levels/LateGame"}) {
    SCOPED_TRACE(world);
    ASSERT_TRUE(Load(world));
    Pass(10);
    const auto& people = World().GetPeopleManager().GetAllPeople();
    const auto isAtWork = [](const auto& person) { return person->IsAtAllocatedBuilding(); };
    EXPECT_GT(std::count_if(people.begin(), people.end(), isAtWork), ptrdiff_t(people.size() / 2));
    std::string unfinished;
    for (const auto& building : World().GetAllBuildings())
      if (building->GetBuildState() != Building::eBuildState_Idle) unfinished += building->GetDatabaseID() + " ";
    EXPECT_EQ(unfinished, "");
  }
}

// A day of its own process, as the same player would play it.
std::string liveADay(uint64_t seed) {
  class Day : public WorkingDay {
   public:
    std::string Live(uint64_t seed) {
      Random::Seed(seed);
      if (!Start()) return "";
      RulesBot settler({{"CampFire", 14, 4}, {"Workshop", 19, 12}});
      Play(settler, 5 * kMinute);
      return settler.Describe();
    }
    void TestBody() override {}
  };
  int ends[2];
  if (pipe(ends) != 0) return "";
  const pid_t child = fork();
  if (child == 0) {
    const std::string story = Day().Live(seed);
    _exit(write(ends[1], story.data(), story.size()) == ssize_t(story.size()) ? 0 : 1);
  }
  close(ends[1]);
  std::string story;
  char piece[4096];
  for (ssize_t size; (size = read(ends[0], piece, sizeof piece)) > 0;) story.append(piece, size_t(size));
  close(ends[0]);
  waitpid(child, nullptr, 0);
  return story;
}

TEST(SameSeed, GivesTheSameDay) {
  const std::string day = liveADay(5);
  ASSERT_NE(day, "");
  EXPECT_EQ(liveADay(5), day);
  EXPECT_NE(liveADay(6), day);
}

}  // namespace
