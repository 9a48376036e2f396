// Runs the real program with a late village and damaged files, and checks that the village survives.
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "BuildPaths.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGameFormat.h"
#include "engine/base/Clock.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "play/Player.h"
#include "play/Program.h"

namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

Json readSave(const std::string& path) {
  MD5TextFile file;
  file.LoadData(path);
  return file.IsDataLoaded() ? Json::Parse(file.GetData()) : Json();
}
const Json& section(const Json& save, const char* name) { return SaveGameFormat::GetProperty(save, name); }

// A save folder that contains the late village and ten backups of it.
class SavedVillage {
 public:
  SavedVillage() {
    files::makeFolder(backups);
    MD5TextFile().WriteData(m_village.Write(), save);
    for (int i = 0; i < 10; i++) fs::copy_file(save, OldBackup(i));
  }

  int Play(std::vector<std::string> options = {}) {
    options.insert(options.end(), {"--frames", "520", "--seed", "1"});
    if (std::ranges::count(options, "--date") == 0) options.insert(options.end(), {"--date", "2024-06-01T12:00:00"});
    return program.Run(options);
  }
  // Plays with a copy of the game's data in which one file is replaced, or removed when `text` is empty.
  int PlayWithData(const std::string& file, const std::string& text) {
    const std::string data = program.GetPath("data");
    fs::remove_all(data);
    fs::copy(dataFolder(), data, fs::copy_options::recursive);
    EXPECT_TRUE(fs::remove(data + "/" + file)) << file;
    if (!text.empty()) files::replace(data + "/" + file, text);
    return Play({"--data", data});
  }
  int PlayWithTable(const std::string& name, const std::string& text) { return PlayWithData("Database/" + name, text); }
  int PlayWithDownloads(const std::map<std::string, std::string>& tables) {
    const std::string folder = saves + "/TavrinDBv1_4_0/";
    files::makeFolder(folder + "Live");
    Json downloads = Json::Array();
    for (const auto& [name, text] : tables) {
      files::replace(folder + "Live/" + name + ".txt", text);
      downloads.Add(Json::Object().Set("m_FileName", name).Set("m_VersionStamp", "1"));
    }
    files::replace(folder + "CloudDatabaseManager.dat",
                   Json::Object().Set("m_ServerMode", 1).Set("m_LiveDownloads", downloads).Write());
    const int status = Play();
    fs::remove_all(folder);
    return status;
  }

  // Obstacles may have been added and finds removed, so the number of buildings may differ a little.
  bool IsWhole(const std::string& path) const {
    const Json found = readSave(path);
    const auto xpOf = [](const Json& village) { return section(village, "Economy")["XP"].AsInt(-1); };
    return section(found, "Buildings").Size() + 10 >= section(m_village, "Buildings").Size() &&
           xpOf(found) >= xpOf(m_village) && xpOf(found) > 0;
  }
  std::string OldBackup(int number) const { return backups + "/1" + std::to_string(number) + "052024_1200.dat"; }
  size_t CountBackups() const { return files::list(backups).size(); }

  Program program;
  const std::string saves = program.GetPath("saves"), backups = saves + "/Backups",
                    save = saves + "/GameWorldSave9.dat";

 private:
  const Json m_village = readSave(dataFolder() + "/Levels/LateGame");
};

struct Failure {
  const char* name;
  std::function<int(SavedVillage&)> play;  // returns the exit status
  int status;
  const char* message;
};

void PrintTo(const Failure& failure, std::ostream* out) { *out << failure.name; }

const Failure kFailures[] = {
    {"MissingTable", [](SavedVillage& village) { return village.PlayWithTable("ObjectDatabase", ""); }, 1,
     "ObjectDatabase is missing or damaged"},
    {"EmptyTable", [](SavedVillage& village) { return village.PlayWithTable("Settings.XPTable", "Level,Threshold\n"); },
     1, "XPTable is missing or damaged"},
    {"MissingIsland", [](SavedVillage& village) { return village.PlayWithData("Scenes/GameWorld.objects", ""); }, 1,
     "GameWorld.objects is missing or damaged"},
    {"MissingDataFolder", [](SavedVillage& village) { return village.Play({"--data", "/nowhere"}); }, 1,
     "missing from /nowhere"},
    {"DownloadedError",
     [](SavedVillage& village) { return village.PlayWithDownloads({{"ObjectDatabase", R"({"error":"not found"})"}}); },
     0, "using the built-in one"},
    {"DownloadedErrorLines",
     [](SavedVillage& village) { return village.PlayWithDownloads({{"Settings.XPTable", "Sorry\nTry later\n"}}); }, 0,
     "using the built-in one"},
    {"UnknownBuildings",
     [](SavedVillage& village) {
       return village.PlayWithTable("ObjectDatabase", R"({"Buildings":{"Nothing":{}},"BuildMenu":{"Production":[]}})");
     },
     0, "cannot be spawned"},
    {"DamagedSave",
     [](SavedVillage& village) {
       std::string text = files::read(village.save).value();
       text[text.rfind('1')] = '2';
       files::replace(village.save, text);
       const int status = village.Play();
       EXPECT_EQ(files::read(village.save + ".damaged"), text);
       EXPECT_EQ(village.CountBackups(), 11u) << "a run that fell back prunes none of the old backups";
       return status;
     },
     0, "is damaged and was set aside"},
    {"UnreadableSave",
     [](SavedVillage& village) {
       fs::remove(village.save);
       fs::create_symlink(village.save, village.save);  // not even root can read a link that points to itself
       return village.Play();
     },
     0, "is unreadable and was set aside"},
    {"SecondCopy",
     [](SavedVillage& village) {
       const files::FolderLock firstCopy(village.saves);
       return village.Play();
     },
     1, "already running"},
    {"BackupsFromTheFuture",
     [](SavedVillage& village) {
       for (int i = 0; i < 10; i++)
         fs::last_write_time(village.OldBackup(i), fs::file_time_type::clock::now() + std::chrono::hours(9000));
       files::replace(village.backups + "/31052024_1200.dat.part", "half");
       const int status = village.Play();
       EXPECT_TRUE(village.IsWhole(village.backups + "/01062024_1200.dat") ||
                   village.IsWhole(village.backups + "/01062024_1201.dat"));
       EXPECT_EQ(village.CountBackups(), 10u);
       EXPECT_FALSE(files::exists(village.backups + "/31052024_1200.dat.part"));
       return status;
     },
     0, ""},
    {"SaveCannotBeWritten",
     [](SavedVillage& village) {
       files::makeFolder(village.save + ".part/in the way");
       return village.Play();
     },
     1, "could not be saved"},
    {"ProfileCannotBeWritten",
     [](SavedVillage& village) {
       files::makeFolder(village.saves + "/Kestrow.dat.part/in the way");
       return village.Play();
     },
     1, "Kestrow.dat could not be written"},
    {"DateFarAhead",
     [](SavedVillage& village) {
       village.Play({"--date", "2034-06-01T12:00:00"});
       const int status = village.Play();
       const Json saved = readSave(village.save);
       const double now = fromCalendar({2024, 6, 1, 13});
       EXPECT_LE(section(saved, "Weather")["GameDayOfLastSeasonChange"].AsInt(1 << 30), now / 86400);
       EXPECT_LT(double(section(saved, "Obstacles")["NextSpawn"].AsInt64(INT64_MAX)), now + 86400);
       EXPECT_LT(double(section(saved, "Scavenge")["SCAVNSPAWN"].AsInt64(INT64_MAX)), now + 86400);
       EXPECT_THAT(saved.Write(), testing::Not(testing::ContainsRegex(":-[0-9]{6}"))) << "a job lost ten years";
       return status;
     },
     0, ""},
};

class NoVillageIsLost : public testing::TestWithParam<Failure> {};

TEST_P(NoVillageIsLost, After) {
  setenv("TZ", "UTC", 1);
  SavedVillage village;
  EXPECT_EQ(GetParam().play(village), GetParam().status) << village.program.GetErrors();
  EXPECT_THAT(village.program.GetErrors(), HasSubstr(GetParam().message));
  EXPECT_TRUE(village.IsWhole(village.save));
}

INSTANTIATE_TEST_SUITE_P(, NoVillageIsLost, testing::ValuesIn(kFailures),
                         [](const auto& failure) { return failure.param.name; });

// The recipes and harvest actions of all running jobs.
std::multiset<std::string> jobsIn(const Json& save) {
  std::multiset<std::string> jobs;
  for (const auto& [none, building] : section(save, "Buildings").Members()) {
    if (building.Has("HAction")) jobs.insert(building["HAction"].AsText());
    for (const auto& [index, task] : building["CTasks"].Members()) jobs.insert(task["Recipe"].AsText());
  }
  return jobs;
}

TEST(NoProgressIsLost, WhenTablesArriveCut) {
  SavedVillage village;
  const auto jobs = jobsIn(readSave(village.save));
  ASSERT_EQ(jobs.size(), 15u);
  std::map<std::string, std::string> tables;
  for (const char* name : {"Settings.XPTable", "Economy.Crafting", "Economy.HarvestActions", "Quests.Achievements"}) {
    const std::string whole = files::read(dataFolder() + "/Database/" + name).value();
    tables[name] = whole.substr(0, whole.find('\n', whole.size() / 3));
  }
  ASSERT_EQ(village.Play(), 0);
  const size_t achievements = section(section(readSave(village.save), "Achievements"), "aData").Size();
  for (const bool isCut : {true, true, false}) {
    ASSERT_EQ(isCut ? village.PlayWithDownloads(tables) : village.Play(), 0);
    const Json saved = readSave(village.save);
    EXPECT_EQ(section(section(saved, "Achievements"), "aData").Size(), achievements);
    EXPECT_FLOAT_EQ(section(saved, "Economy")["XPLvl"].AsFloat(), 44.5f);
    EXPECT_EQ(jobsIn(saved), jobs);
    EXPECT_EQ(saved.Write().find("Suspended") != std::string::npos, isCut);
  }
}

// The level table ends at level 10 for a while, and the player goes on earning.
TEST(NoProgressIsLost, AtTheEndOfACutLevelTable) {
  SavedVillage village;
  const std::string whole = files::read(dataFolder() + "/Database/Settings.XPTable").value();
  const std::string cut = whole.substr(0, whole.find("\n11,") + 1);
  constexpr int kXp = 8000;  // level 12
  Json saved = readSave(village.save);
  Json economy = section(saved, "Economy");
  saved.Set("Economy", economy.Set("XP", kXp).Set("XPLvl", 10));
  ASSERT_TRUE(MD5TextFile().WriteData(saved.Write(), village.save));
  const auto play = [&](const std::string& table) {
    EXPECT_EQ(village.PlayWithDownloads({{"Settings.XPTable", table}}), 0) << village.program.GetErrors();
    economy = section(readSave(village.save), "Economy");
    EXPECT_EQ(economy["XP"].AsInt(), kXp);
    return economy["XPLvl"].AsInt();
  };
  EXPECT_EQ(play(cut), 10);
  EXPECT_EQ(play(whole), 12);
  const int pearls = economy["Premium"].AsInt();
  EXPECT_EQ(play(whole), 12);
  EXPECT_EQ(economy["Premium"].AsInt(), pearls) << "the level's reward is paid once";
}

TEST(NoBackupIsLost, WhenNoneCanBeLoadedAndANewGameBegins) {
  SavedVillage village;
  fs::remove(village.save);
  for (int i = 0; i < 10; i++) files::replace(village.OldBackup(i), "all that is left");
  for (const char* date : {"2024-06-01T12:00:00", "2024-06-01T13:00:00"}) EXPECT_EQ(village.Play({"--date", date}), 0);
  for (int i = 0; i < 10; i++) EXPECT_EQ(files::read(village.OldBackup(i) + ".damaged"), "all that is left");
}

TEST(NoVillageBegins, WithAnIncompleteInstallation) {
  for (const std::string file : {"Levels/defaultWorld", "Scenes/GameWorld.objects"}) {
    SavedVillage newcomer;
    fs::remove_all(newcomer.saves);
    EXPECT_EQ(newcomer.PlayWithData(file, ""), 1);
    EXPECT_THAT(newcomer.program.GetErrors(), HasSubstr(file + " is missing or damaged"));
    EXPECT_FALSE(files::exists(newcomer.save));
  }
}

// The player may choose a folder for saves that contains other things.
TEST(FilesOfOtherPrograms, AreNeitherDeletedNorRenamed) {
  SavedVillage village;
  const std::string others[] = {village.saves + "/film.dat.part", village.saves + "/Downloads/film.dat.part",
                                village.backups + "/photos.dat", village.backups + "/photos.dat.part",
                                village.backups + "/010120_1200.dat"};
  files::makeFolder(village.saves + "/Downloads");
  for (const std::string& other : others) {
    files::replace(other, "precious");
    fs::last_write_time(other, fs::file_time_type::clock::now() - std::chrono::hours(9000));
  }
  fs::last_write_time(village.OldBackup(0), fs::file_time_type::clock::now() - std::chrono::hours(1));
  EXPECT_EQ(village.Play(), 0) << village.program.GetErrors();
  EXPECT_FALSE(files::exists(village.OldBackup(0))) << "the oldest backup is deleted";
  for (const std::string& other : others) EXPECT_EQ(files::read(other), "precious") << other;

  // A new game begins, and what is left of the old one is renamed.
  fs::remove(village.save);
  for (const files::Entry& backup : files::list(village.backups))
    files::replace(village.backups + "/" + backup.name, "precious");
  EXPECT_EQ(village.Play({"--date", "2024-06-01T13:00:00"}), 0) << village.program.GetErrors();
  EXPECT_TRUE(files::exists(village.OldBackup(9) + ".damaged"));
  for (const std::string& other : others) EXPECT_EQ(files::read(other), "precious") << other;
}

// Starts the game with a damaged save and one backup.
class DamagedSave : public Player {
 protected:
  void SetUp() override { OpenScreen(); }
  std::string StartWith(const std::string& backup) {
    files::replace(GameWorld::GameDefaultSavePath(), "damaged");
    files::makeFolder(m_saves + "/Backups");
    files::replace(m_saves + "/Backups/1.dat", backup);
    EXPECT_TRUE(Start() && WaitUntil([] { return isPopupShown(); }, 60));
    Pass(1);
    EXPECT_EQ(Screen::Read("Var:Title"), "Loading failed");
    return Screen::Read("Var:Message");
  }
};

TEST_F(DamagedSave, IsReportedWhenABackupWasLoaded) {
  ExpectError("is damaged and was set aside");
  const auto village = files::read(dataFolder() + "/Levels/EarlyGame").value();
  MD5TextFile file;
  file.LoadDataFromBuffer(village);
  file.GenerateData(std::string(file.GetData()));
  EXPECT_THAT(StartWith(file.GetData()), HasSubstr("newest backup"));
  Screenshot("backup-loaded");
}

TEST_F(DamagedSave, IsReportedWhenANewGameBegins) {
  ExpectError("is damaged and was set aside");
  EXPECT_THAT(StartWith("damaged too"), HasSubstr("new game"));
  Screenshot("village-lost");
}

using FailedSave = Player;

TEST_F(FailedSave, IsToldToThePlayerOnce) {
  ExpectError("SAVE FAILED");
  files::makeFolder(GameWorld::GameDefaultSavePath() + ".part/in the way");
  World().RequestAutoSave();
  ASSERT_TRUE(WaitUntil([] { return Screen::Read("Var:Title") == "Saving failed"; }, 15));
  Pass(1);
  Screenshot("save-failed");
  PressBack();
  Pass(1);
  EXPECT_FALSE(WaitUntil([] { return isPopupShown(); }, 25));

  fs::remove_all(GameWorld::GameDefaultSavePath() + ".part");
  EXPECT_TRUE(WaitUntil([] { return Device::GetFailure().empty(); }, 15)) << "it keeps trying";
}

}  // namespace
