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

// Provides the texts of all data tables: the copy from the content server if there is one, else the built-in one.
//
// During the boot it asks the server which tables have changed and downloads those. Downloads are kept in the save
// folder for later starts. By default the server mode is eOffline, and no server is contacted.
class CloudDatabaseManager : public Singleton<CloudDatabaseManager> {
 public:
  enum ServerMode { eOffline = 0, eLive = 1, eStaging = 2 };
  enum State { eIdle = 0, eFetchConfig = 1, eFetchingDatbases = 2 };

  // The text of a table; empty for an unknown name. A downloaded copy that lacks columns or members of the built-in one
  // is discarded, so that a faulty upload does no harm. A missing built-in table aborts the program.
  std::string GetDatabase(const std::string& fileName);

  // A value from the server that replaces the one in the settings table, or null.
  const std::string* GetSettingOverride(std::string_view id) const { return m_SettingOverrides.Find(id); }
  // Whether the server announces a newer version of the program.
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

  ServerMode m_ServerMode = eOffline, m_NextServerMode = eOffline;  // of this run and of the next one
  State m_State = eIdle;
  CloudDownload m_ConfigFetch;
  std::vector<CloudDownload> m_DatabaseFetchQueue;
  DownloadStore m_LiveDownloads, m_StagingDownloads;
  OrderedMap<std::string> m_SettingOverrides;
  std::string m_DatabaseAppVersion;  // the newest version that the server announces
  Kiv::DebugMenu::Entry m_DebugMenuServerMode;
};
