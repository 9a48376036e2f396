/*
 * Checks that progress survives kills, damaged files, lost folders and changed clocks. Most tests
 * run the village inside the test process, mark each save with a distinct number of coins and
 * later read that number from the file or the reloaded economy. It thereby shows which save was
 * written or chosen. Two tests kill a process while it may be saving: one forks the running
 * village, the other starts the executable. File times and the game's clock are separate here, so
 * tests wait for the first and advance the second.
 */
#include <csignal>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>

#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/shell/Game.h"
#include "economy/Economy.h"
#include "engine/files/Files.h"
#include "play/Program.h"
#include "play/Village.h"
#include "villagers/jobs/ScavengableBuilding.h"

namespace {

// Returns the coins in a valid save file, or -1 for a damaged or missing one.
int coinsIn(const std::string& path) {
  // The checksum is tested before the text is parsed, so a damaged file never reaches the JSON
  // parser here.
  MD5TextFile file;
  file.LoadData(path);
  if (!file.IsCheckSumValid()) return -1;
  return SaveGameFormat::GetProperty(Json::Parse(file.GetData()), "Economy")["Coins"].AsInt(-1);
}

void wait(std::chrono::microseconds time) { std::this_thread::sleep_for(time); }
// Files that are written further apart than this have different timestamps.
constexpr std::chrono::milliseconds kFileTime(20);

class Saving : public Village {
 protected:
  // Gives up after 4000 steps, so that a load that never finishes fails the test instead of
  // blocking it.
  bool WaitForVillage() {
    for (int step = 0; step < 4000; step++) {
      Step();
      if (Game::Instance()->GetState() == Game::eInScene && World().IsFullyLoaded()) return true;
    }
    return false;
  }
  // Loads the island again from the current files in the save folder, without saving first.
  bool LoadAgain() { return Game::Instance()->LoadSubScene(eInGame, true) && WaitForVillage(); }

  // Saves at once, whereas Earn only requests an autosave that later steps write. An ASSERT leaves
  // only this function, not the test that called it.
  static void SaveWithCoins(int coins, const std::string& path = GameWorld::GameDefaultSavePath()) {
    Economy::Instance().SetCoins(coins);
    ASSERT_TRUE(World().SaveWorld(path, true, false));
  }
  static void Earn(int coins) {
    Economy::Instance().SetCoins(coins);
    World().RequestAutoSave();
  }
  std::string Backup(const std::string& name) const { return m_saves + "/Backups/" + name; }
};

// A forked child saves without pause until the parent kills it, and the parent then inspects the
// files.
TEST_F(Saving, SurvivesAKillAtAnyMoment) {
  ASSERT_TRUE(Start());
  SaveWithCoins(0);
  ASSERT_TRUE(PlayerProfile::Instance().Save());
  // The coins of the last completed save, in memory that both processes share.
  auto* saved =
      static_cast<volatile int*>(mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  for (int kills = 0; kills < 60; kills++) {
    const pid_t player = fork();
    if (player == 0) {
      // The child starts from the parent's unchanged copy of the village, so the number to
      // continue from has to come from the shared memory.
      for (int coins = *saved + 1;; coins++) {
        Economy::Instance().SetCoins(coins);
        // Unlike exit, _exit runs no exit handlers or static destructors, which the child has
        // inherited from the test process.
        if (!World().ForceSaveNow()) _exit(1);
        *saved = coins;
      }
    }
    // Waits until this child has completed at least one save. With WNOHANG, waitpid returns 0 as
    // long as the child is running.
    for (const int before = *saved; *saved == before;) {
      ASSERT_EQ(waitpid(player, nullptr, WNOHANG), 0) << "the child process could not save";
      wait(std::chrono::microseconds(100));
    }
    // Up to 20 ms of further saving, so that the kills hit different stages of a save.
    wait(std::chrono::microseconds(Random::Range(0, 20000)));
    kill(player, SIGKILL);
    int status = 0;
    // Collects the dead child. After this it can no longer write to the files that are read below.
    waitpid(player, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "the child process could not save";
    const int found = coinsIn(GameWorld::GameDefaultSavePath());
    // The kill can fall between the finished save and the update of the shared number. With 7 in
    // memory, the file may therefore hold 7 or 8, but nothing older.
    ASSERT_TRUE(found == *saved || found == *saved + 1) << found << " in place of " << *saved;
    MD5TextFile profile;
    profile.LoadData(PlayerProfile::Instance().GetSavePath());
    ASSERT_TRUE(profile.IsCheckSumValid());
  }
  // Read before loading, because the loaded village may save again.
  const int coins = coinsIn(GameWorld::GameDefaultSavePath());
  ASSERT_TRUE(LoadAgain());
  EXPECT_EQ(Economy::Instance().Coins(), coins);
}

TEST_F(Saving, TheRealProgramSurvivesKills) {
  Program program;
  const std::string save = program.GetPath("saves/GameWorldSave9.dat");
  ASSERT_EQ(program.Run({"--frames", "1500"}), 0) << program.GetErrors();
  EXPECT_EQ(program.GetErrors().find("Error"), std::string::npos) << program.GetErrors();
  for (int kills = 0; kills < 4; kills++) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(Random::Range(300, 3000));
    // Sleeping inside the condition keeps the polling from using a whole processor core.
    ASSERT_TRUE(program.Kill({}, [end] {
      wait(std::chrono::milliseconds(1));
      return std::chrono::steady_clock::now() > end;
    }));
    // The amount is unknown here. Any number from 0 up shows that the file exists and its checksum
    // is right.
    ASSERT_GE(coinsIn(save), 0);
  }
  EXPECT_EQ(program.Run({"--frames", "1500"}), 0);
  EXPECT_EQ(program.GetErrors().find("Could not load"), std::string::npos) << program.GetErrors();
}

TEST_F(Saving, FallsBackToTheNewestValidBackup) {
  ExpectError("is damaged and was set aside");
  ASSERT_TRUE(Start());
  SaveWithCoins(500);
  const std::string good = files::read(GameWorld::GameDefaultSavePath()).value_or("");
  std::string edited = good, sealedProfile, wrongKind;
  // Flips one bit in the middle. The length stays the same, so only the content can reveal the
  // damage.
  edited[edited.size() / 2] ^= 1;
  ASSERT_TRUE(PlayerProfile::Instance().Save());
  // A profile passes the checksum test too, so the checksum alone cannot show that it is no saved
  // village.
  sealedProfile = files::read(PlayerProfile::Instance().GetSavePath()).value_or("");
  MD5TextFile list;
  list.GenerateData("[1,2,3]");
  wrongKind = list.GetData();

  files::makeFolder(Backup(""));
  SaveWithCoins(1001, Backup("oldest.dat"));
  wait(kFileTime);
  SaveWithCoins(1002, Backup("good.dat"));
  wait(kFileTime);
  // The two newest backups are damaged. The game must skip both and take 1002, neither giving up
  // nor going back to 1001.
  files::replace(Backup("cut.dat"), good.substr(0, 1000));
  files::replace(Backup("empty.dat"), "");

  // The million open brackets would exhaust the stack of a parser that recurses without a limit.
  const std::pair<const char*, std::string> damages[] = {{"empty", ""},
                                                         {"cut", good.substr(0, good.size() / 2)},
                                                         {"edited", edited},
                                                         {"of another program", R"({"version":3,"level":12})"},
                                                         {"no text", std::string(5000, '\0')},
                                                         {"endlessly nested", std::string(1000000, '[')},
                                                         {"the player's profile", sealedProfile},
                                                         {"a list", wrongKind}};
  for (const auto& [damage, text] : damages) {
    files::replace(GameWorld::GameDefaultSavePath(), text);
    ASSERT_TRUE(LoadAgain()) << damage;
    EXPECT_EQ(Economy::Instance().Coins(), 1002) << damage;
  }
  files::remove(GameWorld::GameDefaultSavePath());
  ASSERT_TRUE(LoadAgain());
  EXPECT_EQ(Economy::Instance().Coins(), 1002) << "missing";
  // Loading from a backup must leave that backup usable for the next time.
  EXPECT_EQ(coinsIn(Backup("good.dat")), 1002);

  // Without any valid file a new game begins.
  for (const char* name : {"oldest.dat", "good.dat"}) files::replace(Backup(name), "");
  ASSERT_TRUE(LoadAgain());
  EXPECT_NE(Economy::Instance().Coins(), 1002);
  EXPECT_TRUE(World().FindBuildingByID("BoatHouse"));
}

// Replaces random values, nested ones or whole sections, by nonsense.
Json spoil(const Json& value) {
  static const Json nonsense[] = {
      -1,   INT32_MAX, INT32_MIN, INT64_MAX,  INT64_MIN, 4294967296, 1e300,         1e-300,
      0.5f, "",        "Nobody",  "\xff\xfe", nullptr,   true,       Json::Array(), Json::Object()};
  // Each value has a chance of 1 in 60. Because containers are tested before their members, a hit
  // can replace a whole section at once.
  if (Random::Range(0, 60) == 0) return nonsense[Random::Range(0, int(std::size(nonsense)))];
  if (!value.IsObject() && !value.IsArray()) return value;
  Json spoilt = value.IsObject() ? Json::Object() : Json::Array();
  for (const auto& [name, member] : value.Members())
    value.IsObject() ? spoilt.Set(name.AsText(), spoil(member)) : spoilt.Add(spoil(member));
  return spoilt;
}

TEST_F(Saving, LoadsAVillageFromInvalidValuesWithAValidChecksum) {
  ExpectError("");  // the game logs what it cannot read
  ASSERT_TRUE(Start());
  World().LoadWorldFromResources("Levels/LateGame");
  ASSERT_TRUE(WaitForVillage());
  Pass(20);
  Economy::Instance().AwardXP(Economy::Instance().XpToNextLevel());  // the save then holds the unseen reward
  const Json village = Json::Parse(World().GenerateSaveGame().Write());
  const std::string path = m_saves + "/hostile.dat";
  for (int seed = 0; seed < 25; seed++) {
    SCOPED_TRACE(seed);
    // The seed makes every round repeatable, and the trace names the round that failed.
    Random::Seed(uint64_t(seed));
    Json hostile = Json::Object();
    // The root stays an object with all its section names, so that loading gets as far as the
    // sections.
    for (const auto& [name, section] : village.Members()) hostile.Set(name.AsText(), spoil(section));
    // Writes a matching checksum, so that the spoilt values are not rejected as a damaged file.
    ASSERT_TRUE(MD5TextFile().WriteData(hostile.Write(), path));
    World().LoadWorld(path);
    ASSERT_TRUE(WaitForVillage());
    Pass(3);
    EXPECT_TRUE(World().GenerateSaveGame().IsObject());
  }
}

TEST_F(Saving, AutosavesAtMostEveryTenSecondsWithTheStateOfTheRequest) {
  ASSERT_TRUE(Start());
  const std::string path = GameWorld::GameDefaultSavePath();
  Pass(15);  // until the saves that the new village requested are written
  World().SetAutoSave(false);
  // With autosaving off, 15 seconds pass, longer than the interval, and the request must still
  // write nothing.
  Earn(1);
  Pass(15);
  EXPECT_NE(coinsIn(path), 1);
  World().SetAutoSave(true);

  Earn(2);
  Step();  // the JSON is built
  // Comes after the JSON for 2 coins was built, so it must not slip into that file and has to wait
  // for the next one.
  Earn(3);
  Step();
  EXPECT_NE(coinsIn(path), 2);
  Step();  // the file is written
  EXPECT_EQ(coinsIn(path), 2);
  // Just short of ten seconds after the write. The next .3 seconds cross the limit and bring out
  // the 3.
  Pass(9.8);
  EXPECT_EQ(coinsIn(path), 2);
  Pass(.3);
  EXPECT_EQ(coinsIn(path), 3);

  // A forced save replaces a pending autosave.
  Pass(15);
  Earn(4);
  Step();
  Earn(5);
  EXPECT_TRUE(World().ForceSaveNow());
  // Time for the older autosave with 4 coins to be written, if it were wrongly still pending.
  Pass(.2);
  EXPECT_EQ(coinsIn(path), 5);
}

TEST_F(Saving, MakesTheFolderAgainUnlessAnotherGameHasTakenItOver) {
  ExpectError("SAVE FAILED");
  ASSERT_TRUE(Start());
  ASSERT_TRUE(World().ForceSaveNow());
  std::filesystem::remove_all(m_saves);
  EXPECT_TRUE(World().ForceSaveNow());
  EXPECT_GE(coinsIn(GameWorld::GameDefaultSavePath()), 0);

  std::filesystem::remove_all(m_saves);
  // The folder exists again but without this game's lock, so another game can take it.
  files::makeFolder(m_saves);
  {
    // Holds the lock until the end of the block. Meanwhile a save must fail without leaving a
    // file, and afterwards it must work again.
    const files::FolderLock secondGame(m_saves);
    EXPECT_FALSE(World().ForceSaveNow());
    EXPECT_FALSE(files::exists(GameWorld::GameDefaultSavePath()));
  }
  EXPECT_TRUE(World().ForceSaveNow());
}

TEST_F(Saving, KeepsEveryFindOverARestart) {
  ASSERT_TRUE(StartWithLessons());
  for (const bool areLessonsOver : {false, true}) {  // the tutorial hides the fog; without it more finds can spawn
    if (areLessonsOver) QuestManager::Instance().SkipTutorial();
    Pass(2);
    Skip(3600);
    // Counted directly before the restart, so that no new find can spawn in between.
    const int finds = ScavengableBuilding::ScavengableCount();
    ASSERT_GT(finds, 0);
    ASSERT_TRUE(Restart());
    EXPECT_EQ(ScavengableBuilding::ScavengableCount(), finds);
  }
}

TEST_F(Saving, KeepsJobProgressAfterTheClockWasSetBack) {
  ASSERT_TRUE(Start());
  Building* store = World().FindBuildingByID("Store");
  store->StartUpgrade();
  ASSERT_TRUE(World().ForceSaveNow());
  Skip(40);
  // Two hours back, far more than the 40 seconds of progress, so a time computed from the plain
  // difference of dates would grow.
  Clock::SetDate(Clock::GetDate() - 7200);
  Pass(.5);
  const int left = store->GetUpgradeTimeLeft();
  ASSERT_GT(left, 0);
  ASSERT_TRUE(Restart());
  // The building is looked up again, because the restart replaces the world that the old pointer
  // belonged to.
  EXPECT_LE(World().FindBuildingByID("Store")->GetUpgradeTimeLeft(), left);
}

TEST_F(Saving, KeepsTheTenNewestBackups) {
  ASSERT_TRUE(Start());
  const auto save = [](int coins) {
    Economy::Instance().SetCoins(coins);
    EXPECT_TRUE(World().ForceSaveNow());
    wait(kFileTime);
  };
  const auto backups = [this] {
    std::vector<int> coins;
    for (const auto& file : files::list(Backup(""))) coins.push_back(coinsIn(Backup(file.name)));
    // The coins rise with each save, so after sorting the last entry belongs to the newest backup.
    // A damaged one would appear as -1 at the front.
    std::sort(coins.begin(), coins.end());
    return coins;
  };
  for (int i = 1; i <= 13; i++) {
    // One second more than five minutes, so that every one of the 13 saves makes a backup and the
    // first three are dropped.
    Clock::Advance(301);
    Step();
    save(i);
  }
  EXPECT_EQ(backups(), (std::vector{4, 5, 6, 7, 8, 9, 10, 11, 12, 13}));
  Clock::Advance(290);
  Step();
  save(14);
  EXPECT_EQ(backups().back(), 13);  // less than five minutes after the last backup
  // The last backup now lies in the future. The game must not wait two hours for the clock to
  // catch up.
  Clock::Advance(-7200);            // the device's clock was set back
  Step();
  save(15);
  EXPECT_EQ(backups().back(), 15);
}

}  // namespace
