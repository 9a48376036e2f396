#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/Singleton.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/files/Json.h"

class HttpRequest;

// Hands out the texts of all data tables: the newest copy from the content server if there is one, else the built-in
// one.
//
// At the start it asks the server which tables have changed and fetches those; the boot waits until that is over. What
// was fetched stays in the save folder for the next starts. Without a server mode, as the game is shipped, nobody is
// asked.
class CloudDatabaseManager : public Singleton<CloudDatabaseManager> {
 public:
  enum ServerMode { eOffline = 0, eLive = 1, eStaging = 2 };
  enum State { eIdle = 0, eFetchConfig = 1, eFetchingDatbases = 2 };

  // A table's text; empty for a name that nobody knows. A downloaded copy that lacks columns or members of the built-in
  // one is forgotten, so that a bad upload does no harm. A missing built-in table aborts the program.
  std::string GetDatabase(const std::string& fileName);

  // A value that the server sets in place of the settings table's, or null.
  const std::string* GetSettingOverride(std::string_view id) const { return m_SettingOverrides.Find(id); }
  // Whether the server knows a newer program than this one.
  bool IsNewVersionAvailable() const;

  void Init();
  void Process();  // once a frame
  State GetCurrentState() const { return m_State; }

  void DBGCycleServerMode();  // takes effect at the next start
  ServerMode GetServerMode() const { return m_NextServerMode; }

 private:
  friend Singleton;
  CloudDatabaseManager() = default;

  struct DownloadedDatabaseData {
    std::string m_VersionStamp;
  };
  using DownloadStore = OrderedMap<DownloadedDatabaseData>;  // by table name

  enum class DownloadState { eComplete, eInPogress, eFailed, eInvalid };
  struct CloudDownload {
    std::string m_FileName, m_DownloadURL, m_VersionStamp;
    std::shared_ptr<HttpRequest> m_DownloadOperation;
    void StartDownload();
    DownloadState PollDownload() const;
  };

  std::string GetDownloadRootURL() const;   // empty when there is no server
  std::string GetLocalStorageRoot() const;  // empty when offline
  DownloadStore* GetDownloadStore();        // null when offline
  std::string GetDownloadedText(const std::string& fileName, std::string_view builtIn);

  void StartConfigFetch();
  void PollConfigFetch();
  void OnConfigFetchComplete();
  void PollDownloads();
  void SaveCompleteDownload(const CloudDownload& download);

  void LoadInternalConfig();
  void SaveInternalConfig() const;
  void ShowServerMode();

  ServerMode m_ServerMode = eOffline, m_NextServerMode = eOffline;  // of this run, and as chosen for the next
  State m_State = eIdle;
  CloudDownload m_ConfigFetch;
  std::vector<CloudDownload> m_DatabaseFetchQueue;
  DownloadStore m_LiveDownloads, m_StagingDownloads;
  OrderedMap<std::string> m_SettingOverrides;
  std::string m_DatabaseAppVersion;  // the newest program that the server knows
  Kiv::DebugMenu::Entry m_DebugMenuServerMode;
};
