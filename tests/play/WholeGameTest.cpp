/*
 * Plays the game from its first boot through VillageBot and checks that a player can advance
 * without spending pearls. PlayLessons completes the tutorial, then PlayUntil alternates visits
 * with jumps of the clock until a goal is reached. Hooks on the bot count frames, watch the pearls
 * and print orders along the way. The short test stops at level 8, while the long one goes on to
 * the last level and can keep a save of each level to resume from.
 */
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "play/Player.h"
#include "play/VillageBot.h"
#include "quests/QuestDatabase.h"

namespace {

namespace fs = std::filesystem;

int level() { return Economy::Instance().XpLevelTruncated(); }

// Plays the game from the first boot, by touch only. Three additional environment variables help developers:
//   TAVRIN_SEED=N      sets the random seed
//   TAVRIN_TRACE=1     prints every order
//   TAVRIN_SAVES=DIR   keeps a save of each level there, and resumes from the highest
class LongWholeGame : public Player {
 protected:
  void SetUp() override {
    OpenScreen();
    if (const char* seed = std::getenv("TAVRIN_SEED")) Random::Seed(std::strtoull(seed, nullptr, 10));
    m_bot.m_isHasty = true;
    // The hooks are set before any play, so the frame count and the pearl check also cover the
    // lessons.
    m_bot.m_afterFrame = [this] { WatchPearls(); };
    m_bot.m_beforeAction = [this](const std::string& action) {
      if (std::getenv("TAVRIN_TRACE")) std::printf("%8d %s\n", m_frames, action.c_str());
      // Flushed at once, so that the last order is still printed if the game crashes while
      // carrying it out.
      std::fflush(stdout);
      if (action.starts_with("fail")) Screenshot("failed" + std::to_string(m_frames));
    };
  }

  void PlayLessons() {
    ASSERT_TRUE(Scenes::LoadNow("Main"));
    const auto isTaught = [] { return QuestManager::Instance().IsQuestComplete("TutorialKitchenCraftin"); };
    ASSERT_TRUE(m_bot.PlayUntil(isTaught, 900)) << Stuck();
  }

  // Plays in short visits. Between them the clock jumps until the running work is done, sometimes with a restart.
  void PlayUntil(const std::function<bool()>& goal) {
    constexpr int kVisitsPerRestart = 30, kMostVisitsPerLevel = 200, kShortestAbsence = 200;
    // The count of visits starts over at each new level, so only a village that stays at one level
    // for 200 visits is reported as stuck.
    for (int reached = level(), visitsAtLevel = 0; !goal() && !HasFailure(); visitsAtLevel++) {
      ASSERT_LT(visitsAtLevel, kMostVisitsPerLevel) << Stuck();
      ASSERT_TRUE(m_bot.PayVisit()) << Stuck();
      if (level() > reached) {
        reached = level();
        visitsAtLevel = 0;
        Report();
        KeepSave();
      }
      // Work that ends in 40 seconds still gives an absence of 200, and longer work is waited for
      // in full.
      const int away = std::max(BotPlanner::GetSecondsUntilWorkIsDone(), kShortestAbsence);
      // Every 30th visit is followed by a restart, so loading a save is tested along with the
      // play.
      if (++m_visits % kVisitsPerRestart == 0)
        ASSERT_TRUE(Restart(away));
      else
        Clock::Advance(away);
    }
  }

  // Continues from the save with the highest level. Returns false when there is none.
  bool Resume() {
    // Looks from the last level downwards and passes over folders without a readable date. Without
    // a folder for saves the loop does not run at all.
    for (int kept = kLastLevel; m_keptSaves && kept > 0; kept--) {
      double date = 0;
      if (!(std::ifstream(GetKeptSave(kept) / "date") >> date)) continue;
      // The current save is cleared first, so that no files of another game are mixed in. The
      // clock is set before the game loads, so that it continues at the time of the save.
      fs::remove_all(m_saves);
      fs::copy(GetKeptSave(kept), m_saves, fs::copy_options::recursive);
      Clock::SetDate(date);
      return StartWithLessons();
    }
    return false;
  }

  static constexpr int kLastLevel = 45;
  VillageBot m_bot;
  const char* m_keptSaves = nullptr;

 private:
  fs::path GetKeptSave(int atLevel) const { return fs::path(m_keptSaves) / ("level" + std::to_string(atLevel)); }

  void KeepSave() {
    if (!m_keptSaves) return;
    // The game must write its present state before the folder is copied, or the copy would lag
    // behind the level in its name.
    ASSERT_TRUE(World().ForceSaveNow());
    const fs::path folder = GetKeptSave(level());
    fs::remove_all(folder);
    fs::create_directories(folder);
    fs::copy(m_saves, folder, fs::copy_options::recursive);
    // Written last, so that a copy which broke off has no date and Resume passes over it. Rounding
    // down and adding one keeps the date from lying before the save: 100.7 becomes 101.
    std::ofstream(folder / "date") << int64_t(Clock::GetDate()) + 1;
  }

  void WatchPearls() {
    m_frames++;
    if (!GameWorld::GetInstance() || !World().IsFullyLoaded()) return;
    const int pearls = Economy::Instance().Premium();
    // The exchange stores the new number and returns that of the previous frame, so 12 pearls
    // followed by 10 fail while any gain passes.
    EXPECT_GE(pearls, std::exchange(m_pearls, pearls)) << "Pearls were spent. " << m_bot.DescribeLastActions();
  }

  void Report() const {
    const std::chrono::duration<double> wallTime = std::chrono::steady_clock::now() - m_startTime;
    std::printf(
        "level %2d: day %5.1f, %4d visits, %5d orders (%d failed), %2d villagers, %6d coins, %7d frames, %4.0f s\n",
        level(), (Clock::GetDate() - m_firstDate) / (24 * 3600), m_visits, m_bot.CountOrders(),
        m_bot.CountFailedOrders(), World().GetPeopleManager().GetPopulationCount(), Economy::Instance().Coins(),
        m_frames, wallTime.count());
    std::fflush(stdout);
  }

  // Streamed into assertions, so it runs, and takes its screenshot, only when one has failed.
  std::string Stuck() {
    Screenshot("stuck");
    std::string text = "Stuck at level " + std::to_string(level()) + " with";
    for (const auto& [id, amount] : Economy::Instance().GetAllResources())
      if (amount > 0) text += " " + std::to_string(amount) + " " + id + ",";
    return text + " " + std::to_string(Economy::Instance().Coins()) + " coins. " + m_bot.DescribeLastActions();
  }

  const double m_firstDate = Clock::GetDate();
  const std::chrono::steady_clock::time_point m_startTime = std::chrono::steady_clock::now();
  int m_visits = 0, m_frames = 0, m_pearls = 0;
};

TEST_F(LongWholeGame, APlayerReachesLevel8ByTouchWithoutPearls) {
  // A fatal assertion in a helper only leaves that helper, so this wrapper is needed to end the
  // test as well.
  ASSERT_NO_FATAL_FAILURE(PlayLessons());
  ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return level() >= 8; }));
  for (const Order::Kind kind : {Order::eClaim, Order::eBuild, Order::eUpgrade, Order::eHire, Order::eHarvest,
                                 Order::eCraft, Order::eSearch, Order::eClear})
    EXPECT_GT(m_bot.CountOrders(kind), 0) << Order::kNames[kind];
  for (const char* lesson : {"TutorialComplete", "TutorialObstacles", "TutorialScavenging", "TutorialFields",
                             "TutorialBuyPeople", "TutorialUpgradeStore", "TutorialToolShed"})
    EXPECT_TRUE(QuestManager::Instance().IsQuestComplete(lesson)) << lesson;
}

// Takes too long for the test suite: "./check long" runs it.
TEST_F(LongWholeGame, DISABLED_APlayerReachesTheLastLevelAndLightsTheLighthouse) {
  m_keptSaves = std::getenv("TAVRIN_SAVES");
  // The lessons are played only when there is no kept save to continue from.
  if (!Resume()) {
    ASSERT_NO_FATAL_FAILURE(PlayLessons());
  }
  const auto isDone = [](const std::string& quest) { return QuestManager::Instance().IsQuestComplete(quest); };
  // Not wrapped like the calls above, so the screenshot and the counts below still appear after a
  // failure.
  PlayUntil([&] { return level() >= kLastLevel && isDone("QuestLight4") && isDone("QuestStatue"); });
  Screenshot("finished-village");
  for (const QuestData& lesson : QuestDatabase::Instance().GetTutorialQuests())
    if (!isDone(lesson.m_Id)) std::printf("never came: %s\n", lesson.m_Id.c_str());
  for (size_t kind = 0; kind < std::size(Order::kNames); kind++)
    std::printf("%s: %d\n", Order::kNames[kind], m_bot.CountOrders(Order::Kind(kind)));
  std::printf("spin: %d\n", m_bot.CountSpins());
}

}  // namespace
