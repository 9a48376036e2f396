/*
 * Lets RulesBot run villages for hours of game time and checks that work is started, survives
 * absences and delivers exactly what it yields. Play alternates short stretches of time with turns
 * of the bot, and Finish then lets the remaining jobs run out. To check deliveries, a test takes
 * GetYields before the bot starts and compares after Finish, when nothing is still being carried.
 * Other tests check the prepared villages, and that a run depends only on its seed.
 */
#include <algorithm>
#include <set>
#include <sys/wait.h>

#include "Kiv/Menus/MenuRoot.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "economy/StatsManager.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "play/RulesBot.h"
#include "play/Village.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "villagers/states/CharacterStateCelebrate.h"

namespace {

constexpr double kMinute = 60, kHour = 60 * kMinute;

class WorkingDay : public Village {
 protected:
  // The villagers celebrate, and stop working, for as long as the level-up screen is open.
  static void CloseLevelUp() {
    if (MenuLayerHUDLevelUp::IsShowing()) MenuRoot::Instance()->StartMenu(Page::HUD);
  }
  // The bot gets a turn every 5 seconds, 12 in a minute. The level-up screen is closed before each
  // turn, or the villagers would go on celebrating instead of working.
  void Play(RulesBot& bot, double seconds) {
    constexpr double kPause = 5;
    for (double passed = 0; passed < seconds; passed += kPause) {
      Pass(kPause);
      CloseLevelUp();
      bot.PlayTurn();
    }
  }
  bool Load(const char* world) {
    World().LoadWorldFromResources(world);
    return WaitForVillage();
  }

  // Lets all running jobs end without starting new ones. A villager who is still allocated after that is stuck.
  void Finish(RulesBot& bot) {
    const auto isIdle = [this] {
      for (const auto& person : World().GetPeopleManager().GetAllPeople())
        if (person->IsAllocated()) return false;
      return true;
    };
    // Looks up to 200 times and stops as soon as everyone is free. Every 40th look skips an hour
    // for long jobs, the others pass 5 seconds, so in all there are 5 hours and about 16 minutes.
    for (int look = 0; look < 200 && !isIdle(); look++) {
      look % 40 == 39 ? Skip(kHour) : Pass(5);
      CloseLevelUp();
      // The list is kept apart from the world while harvesting, and a building that has gone in
      // the meantime is skipped.
      const GameWorld::Buildings ready = World().GetHarvestableBuildings();
      for (const auto& building : ready)
        if (building) building->Harvest();
      bot.ClaimDeliveries();
    }
    // The villagers are checked one by one, so that the failure names each who is stuck, with the
    // place and the load.
    for (const auto& person : World().GetPeopleManager().GetAllPeople()) {
      const Building* work = person->GetAllocatedBuilding().Get();
      EXPECT_FALSE(person->IsAllocated()) << person->Name() << " is stuck at " << (work ? work->GetDatabaseID() : "?")
                                          << " with " << person->GetCarryingResourceID();
    }
  }

  // Checks that the store received exactly what the jobs have yielded since `before`.
  using Yields = std::map<std::string, int>;
  static Yields GetYields() {
    Yields yields;
    for (const auto& [id, amount] : Economy::Instance().GetAllResources())
      yields[id] = int(StatsManager::Instance().GetResourceCollectedStat(id));
    return yields;
  }
  // What the bot found is added to the growth of the collected amounts: 30 before, 42 now and 3
  // found make 15 to be delivered. A resource that was not in the earlier list counts from 0.
  static void ExpectYieldsDelivered(const RulesBot& bot, const Yields& before) {
    EXPECT_EQ(bot.GetLost(), 0);
    Yields expected = bot.GetFound(), delivered = bot.GetDelivered();
    for (const auto& [id, amount] : GetYields()) {
      const auto earlier = before.find(id);
      expected[id] += amount - (earlier == before.end() ? 0 : earlier->second);
    }
    // Entries of zero are dropped on both sides, because a resource listed with 0 on one side and
    // missing on the other would make the maps unequal.
    std::erase_if(expected, [](const auto& entry) { return entry.second == 0; });
    std::erase_if(delivered, [](const auto& entry) { return entry.second == 0; });
    EXPECT_EQ(delivered, expected);
  }
};

TEST_F(WorkingDay, ANewVillageGetsItsFirstBuildings) {
  ASSERT_TRUE(Start());
  const Yields before = GetYields();
  RulesBot bot;
  const auto isCamp = [&] {
    for (const char* building : {"CampFire", "Workshop", "Shelter1", "Kitchen"})
      if (!World().FindBuildingByID(building)) return false;
    return Economy::Instance().XpLevelTruncated() >= 3;
  };
  // Stops at the first minute in which the camp is complete, and gives up after an hour of game
  // time.
  for (int minute = 0; minute < 60 && !isCamp(); minute++) Play(bot, kMinute);
  EXPECT_TRUE(isCamp());

  // A celebration interrupts all work, which continues afterwards.
  AICharacter::SetGlobalCelebration(true);
  Pass(2);
  for (const auto& person : World().GetPeopleManager().GetAllPeople())
    EXPECT_TRUE(person->GetAICharacter()->GetStateMachine()->IsIn<CharacterStateCelebrate>());
  AICharacter::SetGlobalCelebration(false);
  // Gives the villagers time to take up their work again before the remaining jobs are run out.
  Play(bot, 2 * kMinute);
  Finish(bot);
  ExpectYieldsDelivered(bot, before);
}

using LongWorkingDay = WorkingDay;  // suites whose names begin with "Long" are left out under the sanitizers

// Alternates a minute of play with an absence, 20 times, and checks that each harvest has advanced
// by the time away.
TEST_F(LongWorkingDay, JobsContinueWhileTheGameIsClosed) {
  ASSERT_TRUE(Start());
  ASSERT_TRUE(Load("Levels/MidGame"));
  const Yields before = GetYields();
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(19));
  const ResourceBundle largerLoom(*EconomyDatabase::Instance().GetEntry("Loom", 2), false);
  RulesBot bot;
  Pass(1);
  // The bot itself sends nobody fishing, because this village has enough fish.
  EXPECT_TRUE(bot.CarryOut({Order::eHarvest, World().FindBuildingByID("FishingSpot1"), "Fish", 2}));
  Play(bot, 40 * kMinute);
  for (int visit = 0; visit < 20; visit++) {
    // Notes the time left of every running harvest just before the absence, by building, for the
    // comparison afterwards.
    std::map<std::string, int> left;
    for (const auto& building : World().GetAllBuildings())
      if (const auto* work = dynamic_cast<HarvestableBuilding*>(building.Get()); work && work->IsHarvesting())
        left[work->GetDatabaseID()] = work->GetHarvestTimeLeft();
    // Grants the cost of the loom's upgrade and of an expedition.
    if (bot.CountOrders(Order::eUpgrade) == 0) Economy::Instance().AwardResources(largerLoom, false);
    // The costs are granted before each absence until the order has been carried out once, so that
    // a lack of resources does not keep it from being tested.
    if (BoatHouse& house = *BoatHouse::Instance(); bot.CountOrders(Order::eSail) == 0)
      Economy::Instance().AwardResources(house.GetExpeditionData()->m_Data->m_Costs, false);
    // Every fourth visit, from the first on, is followed by an hour away. The others give 5 to 15
    // minutes: visits 1, 2 and 3 are followed by 10, 15 and 5.
    const int away = int(visit % 4 == 0 ? kHour : (visit % 3 + 1) * 5 * kMinute);
    Skip(away);
    for (const auto& [id, seconds] : left) {
      const auto* work = dynamic_cast<HarvestableBuilding*>(World().FindBuildingByID(id));
      // With 900 seconds left and 600 away, about 300 must remain. With only 300 left the result
      // is 0, never negative. Two seconds of difference are allowed.
      EXPECT_NEAR(work->GetHarvestTimeLeft(), std::max(seconds - away, 0), 2) << id << " after " << away;
    }
    Play(bot, kMinute);
  }
  for (const Order::Kind kind : {Order::eUpgrade, Order::eHarvest, Order::eCraft, Order::eSearch, Order::eSail})
    EXPECT_GT(bot.CountOrders(kind), 0) << Order::kNames[kind];
  // Comes from the order given by hand above, as the bot starts no fishing itself.
  EXPECT_TRUE(bot.GetDelivered().contains("Fish"));
  Finish(bot);
  ExpectYieldsDelivered(bot, before);
}

TEST_F(WorkingDay, VillagersWorkInThePreparedVillages) {
  ASSERT_TRUE(Start());
  for (const char* world : {"Levels/EarlyGame", "Levels/MidGame", "Levels/LateGame"}) {
    SCOPED_TRACE(world);
    ASSERT_TRUE(Load(world));
    Pass(10);
    const auto& people = World().GetPeopleManager().GetAllPeople();
    const auto isAtWork = [](const auto& person) { return person->IsAtAllocatedBuilding(); };
    // More than half must be at work: of 7 villagers, 7 / 2 gives 3, so at least 4.
    EXPECT_GT(std::count_if(people.begin(), people.end(), isAtWork), ptrdiff_t(people.size() / 2));
    // The names are gathered in one text, so that a single failure lists all unfinished buildings.
    std::string unfinished;
    for (const auto& building : World().GetAllBuildings())
      if (building->GetBuildState() != Building::eBuildState_Idle) unfinished += building->GetDatabaseID() + " ";
    EXPECT_EQ(unfinished, "");
  }
}

TEST_F(WorkingDay, PreparedVillagesFollowTheRulesForPlacement) {
  // These stand in the water and are exempt from the check of placement on land.
  const std::set<std::string> inTheSea{"BoatHouse", "Wreck", "FishingSpot1", "FishingSpot2", "FishingSpot3"};
  ASSERT_TRUE(Start());
  for (const char* world : {"defaultWorld", "EarlyGame", "MidGame", "LateGame"}) {
    SCOPED_TRACE(world);
    ASSERT_TRUE(Load((std::string("Levels/") + world).c_str()));
    // Raises the village to the last level, so that fog does not make valid places count as
    // forbidden.
    Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(ExperienceDatabase::Instance().GetLevelCount()));
    Pass(1);  // without fog, all land can be built on
    for (const auto& building : World().GetAllBuildings()) {
      const Vector3 position = building->GetPosition();
      if (inTheSea.contains(building->GetDatabaseID())) continue;
      EXPECT_EQ(World().CanPlaceBuilding(building.Get()), GameWorld::eCanPlace)
          << building->GetDatabaseID() << " at " << position.x << ", " << position.z;
    }
  }
}

// Plays a day in a child process and returns the bot's description of it.
std::string playDay(uint64_t seed) {
  // The fixture is used here outside the test runner, so it needs a body for the abstract
  // TestBody, which is never called.
  class Day : public WorkingDay {
   public:
    std::string PlayDay(uint64_t seed) {
      Random::Seed(seed);
      if (!Start()) return "";
      RulesBot bot;
      Play(bot, 5 * kMinute);
      return bot.Describe();
    }
    void TestBody() override {}
  };
  int ends[2];
  if (pipe(ends) != 0) return "";
  // The child has its own copy of the process, so whatever the game changes in its global state is
  // gone before the next day is played.
  const pid_t child = fork();
  if (child == 0) {
    const std::string description = Day().PlayDay(seed);
    // Leaves at once, without the exit handlers and unwritten output inherited from the parent.
    // The fixture has already been destroyed at the end of the line above.
    _exit(write(ends[1], description.data(), description.size()) == ssize_t(description.size()) ? 0 : 1);
  }
  // The parent must close its own writing end, or the loop below would never see the end of the
  // data.
  close(ends[1]);
  std::string description;
  char piece[4096];
  // Reading comes before waiting for the child, which would block if its text filled the pipe and
  // nobody emptied it.
  for (ssize_t size; (size = read(ends[0], piece, sizeof piece)) > 0;) description.append(piece, size_t(size));
  close(ends[0]);
  waitpid(child, nullptr, 0);
  return description;
}

TEST(SameSeed, ReproducesARun) {
  const std::string day = playDay(5);
  // A day that fails to start gives "", and two of those would be equal, so this is ruled out
  // first.
  ASSERT_NE(day, "");
  EXPECT_EQ(playDay(5), day);
  // Another seed must lead to another day, which shows that the seed has an effect and the
  // equality above means something.
  EXPECT_NE(playDay(6), day);
}

}  // namespace
