#include <chrono>
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <mutex>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "core/framework/config/Deployment.h"
#include "core/shell/BuildVersionMarker.h"
#include "core/shell/CloudDatabaseManager.h"
#include "engine/app/Device.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/network/LocalServer.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr const char* kFolder = "/TavrinDBv1_4_0/";

// An installation with built-in tables, and a content server whose responses the test sets.
struct ContentServerTest : testing::Test {
  ContentServerTest() {
    const std::string folder = testing::TempDir() + "CloudDatabaseManagerTest" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    files::makeFolder(folder + "/data/Database");
    Resources::SetFolder(folder + "/data");
    for (const char* name : {"Economy.Economy", "Weather.Weather", "Quests.Story"})
      files::replace(folder + "/data/Database/" + name, "ID,Cost\nbuilt-in,1\n");
    Device::SetSaveFolder(folder + "/saves");
    files::makeFolder(Device::GetSaveFolder() + kFolder);
    Deployment::Get().liveServer = m_server.Address();
  }

  std::string Answer(const std::string& request) {
    const std::lock_guard guard(m_lock);
    const std::string path = request.substr(4, request.find('?') - 4);
    const std::string name = path.substr(path.rfind('/') + 1);
    EXPECT_TRUE(path.starts_with(kFolder)) << path;
    m_asked.insert(name);
    const auto found = m_pages.find(name);
    return found == m_pages.end() ? page("<html>lost</html>", "404 Not Found") : found->second;
  }

  std::string StoreFile() const { return Device::GetSaveFolder() + kFolder + "CloudDatabaseManager.dat"; }

  // Starts the game and returns the names of the files that it requested from the server.
  std::string Start() {
    m_asked.clear();
    m_cloud.Init();
    for (int i = 0; i < 10000 && m_cloud.GetCurrentState() != CloudDatabaseManager::eIdle; ++i) {
      m_cloud.Process();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_EQ(m_cloud.GetCurrentState(), CloudDatabaseManager::eIdle);
    const std::lock_guard guard(m_lock);
    std::string asked;
    for (const std::string& name : m_asked) asked += name + " ";
    return asked;
  }
  void GoOnline() { files::replace(StoreFile(), R"({"m_ServerMode":1})"); }

  std::mutex m_lock;
  std::map<std::string, std::string> m_pages;
  std::multiset<std::string> m_asked;
  LocalServer m_server{[this](const std::string& request) { return Answer(request); }};
  CloudDatabaseManager& m_cloud = CloudDatabaseManager::Instance();
};

std::string listing(const std::string& version) {
  return page(R"({"appVersion":"1.5","SettingOverride":["A","1","B"],"databases":[
    {"fileName":"Economy.Economy","version":")" +
              version + R"(","url":"economy"},
    {"fileName":"Weather.Weather","version":"1","url":"gone"},
    {"fileName":"../../escaped","version":"1","url":"economy"},
    {"fileName":"Quests.Story","url":"economy"}, 7, null]})");
}

TEST_F(ContentServerTest, AFreshInstallationContactsNoServer) {
  EXPECT_EQ(Start(), "");
  EXPECT_EQ(files::read(StoreFile()), R"({"m_ServerMode":0,"m_StagingDownloads":[],"m_LiveDownloads":[]})");
  EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nbuilt-in,1\n");
  EXPECT_EQ(m_cloud.GetDatabase("Unknown"), "");
  EXPECT_FALSE(m_cloud.IsNewVersionAvailable());

  for (const int mode : {2, 1, 0}) {
    m_cloud.DBGCycleServerMode();
    EXPECT_EQ(m_cloud.GetServerMode(), mode);
    EXPECT_TRUE(files::read(StoreFile())->starts_with("{\"m_ServerMode\":" + std::to_string(mode)));
  }
}

TEST_F(ContentServerTest, DownloadsChangedTablesAndKeepsThem) {
  GoOnline();
  m_pages = {{"config.txt", listing("a")}, {"economy", page("ID,Cost\nnew,2\n")}};
  EXPECT_EQ(Start(), "config.txt economy gone ");
  EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nnew,2\n");
  EXPECT_EQ(m_cloud.GetDatabase("Weather.Weather"), "ID,Cost\nbuilt-in,1\n");
  EXPECT_EQ(*m_cloud.GetSettingOverride("A"), "1");
  EXPECT_EQ(m_cloud.GetSettingOverride("B"), nullptr);
  EXPECT_FALSE(std::filesystem::exists(Device::GetSaveFolder() + "/escaped.txt"));

  EXPECT_EQ(Start(), "config.txt gone ");  // only the failed download is repeated
  m_pages = {{"config.txt", listing("0")}, {"economy", page("\xEF\xBB\xBFID,Cost\nnewer,3\n")}};
  EXPECT_EQ(Start(), "config.txt economy gone ");
  EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nnewer,3\n");
}

// The game must always start, with the latest tables that were downloaded.
TEST_F(ContentServerTest, AFailingServerChangesNothing) {
  GoOnline();
  m_pages = {{"config.txt", listing("a")}, {"economy", page("ID,Cost\nnew,2\n")}, {"gone", page("ID,Cost\nsun,2\n")}};
  Start();
  const std::string troubles[] = {page("down", "503 Service Unavailable"),
                                  page("<html>log in to this hotel</html>"),
                                  page("[]"),
                                  page(""),
                                  page(R"({"appVersion":{},"SettingOverride":7,"databases":["Economy.Economy",[1]]})"),
                                  page(R"({"databases":{"fileName":"Economy.Economy","version":"2","url":"economy"}})"),
                                  "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{\"databases\":",
                                  ""};  // no answer at all
  Deployment::Get().contentPatience = 1;
  for (const std::string& trouble : troubles) {
    m_pages["config.txt"] = trouble;
    EXPECT_EQ(Start(), "config.txt ") << trouble;
    EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nnew,2\n") << trouble;
  }
  m_pages = {{"config.txt", listing("b")}, {"economy", ""}};  // the download gets no answer
  Start();
  EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nnew,2\n");
}

TEST_F(ContentServerTest, ADamagedTableIsReplacedByTheBuiltInOne) {
  GoOnline();
  files::replace(Resources::GetFolder() + "/Database/ObjectDatabase", "{}");
  m_pages["config.txt"] = page(R"({"databases":[{"fileName":"Economy.Economy","version":"1","url":"a"},
                                                {"fileName":"ObjectDatabase","version":"1","url":"b"}]})");
  m_pages["a"] = page("<html>\n<body>\nLog in to this hotel\n</html>");
  m_pages["b"] = page("{\"Hut\":");
  Start();
  EXPECT_EQ(m_cloud.GetDatabase("Economy.Economy"), "ID,Cost\nbuilt-in,1\n");
  EXPECT_EQ(m_cloud.GetDatabase("ObjectDatabase"), "{}");
  EXPECT_EQ(Start(), "a b config.txt ");  // the server may have correct ones now
}

TEST_F(ContentServerTest, KillingTheGameWhileTheServerModeChangesLosesNoDownloads) {
  GoOnline();
  m_pages = {{"config.txt", listing("a")}, {"economy", page("ID,Cost\nnew,2\n")}};
  Start();
  for (int milliseconds = 0; milliseconds < 20; milliseconds++) {
    const pid_t game = fork();
    ASSERT_GE(game, 0);
    while (game == 0) m_cloud.DBGCycleServerMode();
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    const Json store = Json::Parse(files::read(StoreFile()).value_or(""));
    EXPECT_EQ(store["m_LiveDownloads"][0]["m_FileName"].AsText(), "Economy.Economy") << store.Write();
  }
}

TEST_F(ContentServerTest, ADamagedStoreIsTreatedAsAFreshInstallation) {
  for (const char* text : {"", "{\"m_ServerMode\":1,\"m_LiveDow", "[1]", R"({"m_ServerMode":9,"m_LiveDownloads":7})",
                           R"({"m_LiveDownloads":[{"m_FileName":"../../a","m_VersionStamp":"1"}]})"}) {
    files::replace(StoreFile(), text);
    EXPECT_EQ(Start(), "") << text;
    EXPECT_EQ(files::read(StoreFile()), R"({"m_ServerMode":0,"m_StagingDownloads":[],"m_LiveDownloads":[]})") << text;
  }
}

TEST_F(ContentServerTest, DetectsANewerVersionOfTheProgram) {
  ComponentTypes::Add<BuildVersionMarker>("BuildVersionMarker");
  Scenes::Instantiate(ObjectTemplate::Read("object Version { BuildVersionMarker m_BuildVersion=1.4.10 }", "version"));
  Scenes::Step();
  const std::pair<const char*, bool> cases[] = {{"1.4.2", false}, {"1.5", true},  {"1.4.10", false}, {"1.4", true},
                                                {"1.4.11", true}, {"0.9", false}, {"", false},       {"1.x.11", true}};
  GoOnline();
  for (const auto& [announced, isNewer] : cases) {
    m_pages["config.txt"] = page(std::string("{\"appVersion\":\"") + announced + "\"}");
    Start();
    EXPECT_EQ(m_cloud.IsNewVersionAvailable(), isNewer) << announced;
  }
}

}  // namespace
