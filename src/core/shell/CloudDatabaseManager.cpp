/*
 * Supplies the text of the data tables, either built in or downloaded from a server. Init loads
 * the saved state and starts to fetch the config; repeated calls of Process then go from the
 * config to the tables it lists and back to idle. Downloads are kept in one folder for each
 * server, and a store of version stamps decides what to fetch next time. GetDatabase checks a
 * download against the built-in table when it is read. The menu changes only the mode saved for
 * the next start.
 */
#include "core/shell/CloudDatabaseManager.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "core/framework/config/GameConfig.h"
#include "core/framework/data/CSVDatabase.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/BuildVersionMarker.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"
#include "engine/network/Http.h"

// Names from the server are used as file names, so only these are accepted.
static constexpr std::string_view kTableNames[] = {"Economy.Crafting",
                                                   "Economy.DailyRewards",
                                                   "Economy.Economy",
                                                   "Economy.HarvestActions",
                                                   "Economy.ResourceIcons",
                                                   "Economy.ResourceXP",
                                                   "Economy.Scavengables",
                                                   "IAP.CoinPacks",
                                                   "IAP.Offers",
                                                   "IAP.Products",
                                                   "Quests.Achievements",
                                                   "Quests.Campfire",
                                                   "Quests.CharacterMessages",
                                                   "Quests.QuestTextGroups",
                                                   "Quests.Story",
                                                   "Quests.Tutorial",
                                                   "Settings.BoatHouse",
                                                   "Settings.CampFire",
                                                   "Settings.CropAssets",
                                                   "Settings.Decals",
                                                   "Settings.GameplaySettings",
                                                   "Settings.PeopleCosts",
                                                   "Settings.SeasonalMessages",
                                                   "Settings.StartingItems",
                                                   "Settings.StoreTools",
                                                   "Settings.WellBeing",
                                                   "Settings.XPTable",
                                                   "Weather.Weather",
                                                   "ObjectDatabase",
                                                   "CharacterDatabase",
                                                   "Localization"};

static bool isTableName(std::string_view name) {
  return std::find(std::begin(kTableNames), std::end(kTableNames), name) != std::end(kTableNames);
}

static std::string storageFolder() { return Device::GetSaveFolder() + GameConfig::DATABASE_CLOUD_DIRECTORY; }
static std::string storeFile() { return storageFolder() + "CloudDatabaseManager.dat"; }

// ---- tables ----

// The columns of a CSV table, the members of a JSON table or the root element of the dictionary. Empty if the text is
// not such a table or has no rows.
static std::set<std::string> layoutOf(std::string_view name, std::string_view text) {
  std::set<std::string> layout;
  if (name == "ObjectDatabase" || name == "CharacterDatabase") {
    const Json table = Json::Parse(text);
    // Members without content are left out, so a download need not have those that are empty in
    // the built-in table.
    for (const auto& [member, value] : table.Members())
      if (table.IsObject() && value.Size() > 0) layout.insert(member.AsText());
  } else if (name == "Localization") {
    if (pugi::xml_document document; readXml(text, document) && document.document_element().first_child())
      layout.emplace(document.document_element().name());
  } else if (CSVDatabase table; table.LoadFromData(text, true) && table.GetRowCount() > 0) {
    for (const std::string_view column : table.GetFirst()->GetColumns()) layout.emplace(column);
  }
  return layout;
}

// A download may also be an error message of the server or the login page of a network.
static bool canReplace(std::string_view name, std::string_view downloaded, std::string_view builtIn) {
  const std::set<std::string> layout = layoutOf(name, downloaded);
  // std::ranges::includes needs sorted ranges, which std::set gives. With built-in columns {a, b},
  // a download with {a, b, c} passes and one with {a, c} does not: a table may gain columns but
  // not lose them.
  return !layout.empty() && std::ranges::includes(layout, layoutOf(name, builtIn));
}

// A cheap check for every start: a JSON table must have members, any other table a second line.
static bool hasContent(std::string_view name, std::string_view text) {
  if (name == "ObjectDatabase" || name == "CharacterDatabase") return !layoutOf(name, text).empty();
  const size_t headerEnd = text.find('\n');
  return headerEnd != text.npos && text.find_first_not_of(" \r\n", headerEnd) != text.npos;
}

// Returns an empty string when offline, when no download is recorded or when the file fails the
// check. A rejected file also loses its entry in the store, so its version no longer counts as
// known.
std::string CloudDatabaseManager::GetDownloadedText(const std::string& fileName, std::string_view builtIn) {
  DownloadStore* store = GetDownloadStore();
  if (!store || !store->Has(fileName)) return {};
  std::string text = files::read(GetLocalStorageRoot() + fileName + ".txt").value_or("");
  // Removed before the check, or the mark would stick to the first column name.
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);  // the byte-order mark of some spreadsheet programs
  if (text.empty() || canReplace(fileName, text, builtIn)) return text;

  logError("The downloaded table " + fileName + " cannot be read; using the built-in one");
  store->Remove(fileName);  // so that the next start downloads it again
  SaveInternalConfig();
  return {};
}

// The built-in text is loaded even if a download exists, because it is both the measure for the
// download and the fallback. Names outside kTableNames skip the content check and may give an
// empty string.
std::string CloudDatabaseManager::GetDatabase(const std::string& fileName) {
  std::string builtIn = Resources::LoadText("Database/" + fileName).value_or("");
  // Without its tables the game would load an empty village and save it over the real one.
  if (isTableName(fileName) && !hasContent(fileName, builtIn)) Device::AbortWithoutData("Database/" + fileName);
  std::string downloaded = GetDownloadedText(fileName, builtIn);
  return downloaded.empty() ? std::move(builtIn) : std::move(downloaded);
}

// ---- start and frame ----

void CloudDatabaseManager::Init() {
  // Must come first: it sets the server mode, on which the address, the folder and the store
  // depend.
  LoadInternalConfig();
  if (m_ServerMode != eOffline) StartConfigFetch();
  m_DebugMenuServerMode = Kiv::DebugMenu::Instance().AddDebugMenuItem("ONLINE/Cloud Config", "ServerMode",
                                                                      [this] { DBGCycleServerMode(); });
  ShowServerMode();
  SaveInternalConfig();
}

void CloudDatabaseManager::Process() {
  if (m_State == eFetchConfig)
    PollConfigFetch();
  else if (m_State == eFetchingDatbases)
    PollDownloads();
}

void CloudDatabaseManager::DBGCycleServerMode() {
  // The cycle runs from offline to staging to live and back to offline. It steps from
  // m_NextServerMode, so repeated presses move on while m_ServerMode stays as it is.
  static constexpr ServerMode kFollowing[] = {eStaging, eOffline, eLive};  // indexed by the current mode
  m_NextServerMode = kFollowing[m_NextServerMode];
  ShowServerMode();
  SaveInternalConfig();
}

void CloudDatabaseManager::ShowServerMode() {
  static constexpr const char* kNames[] = {"eOffline", "eLive", "eStaging"};
  if (m_DebugMenuServerMode) m_DebugMenuServerMode->m_Title = std::string("ServerMode:") + kNames[m_NextServerMode];
}

// ---- the server ----

std::string CloudDatabaseManager::GetDownloadRootURL() const {
  if (m_ServerMode == eOffline) return {};
  const std::string& server =
      m_ServerMode == eLive ? GameConfig::LIVE_SERVER_ADDRESS() : GameConfig::STAGING_SERVER_ADDRESS();
  return server.empty() ? server : server + GameConfig::DATABASE_CLOUD_DIRECTORY;
}

// Call this on the object that will be polled, as the request is kept in it. At the start of 1970,
// the number in the address is 62135596800 * 1000 * 10000 = 621355968000000000, which fits in 64
// bits.
void CloudDatabaseManager::CloudDownload::StartDownload() {
  // The time makes each address unique, so that no cache answers. Its unit is 100 ns since the year 1.
  const int64_t ticks = int64_t(std::floor((Clock::GetDate() + 62135596800.0) * 1000)) * 10000;
  HttpRequest::Options options;
  options.secondsWithoutProgress = Deployment::Get().contentPatience;
  options.secondsInAll = 2 * options.secondsWithoutProgress;  // the load screen waits for this download
  m_DownloadOperation = HttpRequest::Start(m_DownloadURL + "?t=" + std::to_string(ticks), options);
}

// The order of the tests matters: a download without a request is reported as invalid before the
// pointer is used, and the error is read only once the request is done.
CloudDatabaseManager::DownloadState CloudDatabaseManager::CloudDownload::PollDownload() const {
  if (!m_DownloadOperation) return DownloadState::eInvalid;
  if (!m_DownloadOperation->IsDone()) return DownloadState::eInPogress;
  if (m_DownloadOperation->GetError().empty()) return DownloadState::eComplete;
  logError("CloudDownload:" + m_DownloadURL + " ERROR:" + m_DownloadOperation->GetError());
  return DownloadState::eFailed;
}

void CloudDatabaseManager::StartConfigFetch() {
  const std::string root = GetDownloadRootURL();
  if (root.empty()) {
    Kiv::Debug::LogError("No config URL! - Aborting fetch");
    return;
  }
  m_State = eFetchConfig;
  m_ConfigFetch = {"CloudConfig", root + "config.txt", "", nullptr};
  m_ConfigFetch.StartDownload();
}

void CloudDatabaseManager::PollConfigFetch() {
  const DownloadState state = m_ConfigFetch.PollDownload();
  if (state == DownloadState::eInPogress) return;
  // Goes idle before the config is read, because OnConfigFetchComplete may set eFetchingDatbases,
  // which a later assignment would overwrite. The request is released last, as its text is needed
  // until then.
  m_State = eIdle;
  if (state == DownloadState::eComplete) OnConfigFetchComplete();
  m_ConfigFetch.m_DownloadOperation.reset();
}

void CloudDatabaseManager::OnConfigFetchComplete() {
  std::string error;
  const Json config = Json::Parse(m_ConfigFetch.m_DownloadOperation->GetText(), &error);
  if (!config.IsObject()) {
    Kiv::Debug::LogWarning("Config Parse fail:", error);
    return;
  }
  m_DatabaseAppVersion = config["appVersion"].AsText();
  m_SettingOverrides.Clear();
  const Json& overrides = config["SettingOverride"];  // id, value, id, value ...
  // The test of i + 1 drops an id without a value: of five entries, the pairs 0-1 and 2-3 are read
  // and entry 4 is ignored.
  for (size_t i = 0; i + 1 < overrides.Size() && overrides.IsArray(); i += 2)
    m_SettingOverrides[overrides[i].AsText()] = overrides[i + 1].AsText();

  if (!config["databases"].IsArray()) return;
  // Not null here, as StartConfigFetch gets no address when offline and so starts no fetch.
  const DownloadStore& store = *GetDownloadStore();
  m_DatabaseFetchQueue.clear();
  for (const auto& [none, database] : config["databases"].Members()) {
    const std::string name = database["fileName"].AsText(), version = database["version"].AsText();
    if (!isTableName(name) || !database.Has("version") || !database.Has("url")) continue;
    // Stamps are compared only for equality, so the server can also bring back an earlier version.
    if (const auto* known = store.Find(name); known && known->m_VersionStamp == version) continue;
    m_DatabaseFetchQueue.push_back({name, GetDownloadRootURL() + database["url"].AsText(), version, nullptr});
    // Started on the queue's own element, so that PollDownloads finds the request there. The loop
    // does not wait for it before starting the next.
    m_DatabaseFetchQueue.back().StartDownload();
  }
  // Set even if the queue is empty; the next Process then saves and goes idle.
  m_State = eFetchingDatbases;
  SaveInternalConfig();
}

void CloudDatabaseManager::PollDownloads() {
  // Reached one call after the last download has left the queue, so the new stamps of the batch
  // are saved together.
  if (m_DatabaseFetchQueue.empty()) {
    SaveInternalConfig();
    m_State = eIdle;
    return;
  }
  // The predicate also saves the file, which works because it is called exactly once for each
  // element. Failed downloads leave the queue too, but their stamps stay unchanged, so a later
  // config fetch can queue them again.
  std::erase_if(m_DatabaseFetchQueue, [this](const CloudDownload& download) {
    const DownloadState state = download.PollDownload();
    if (state == DownloadState::eComplete) SaveCompleteDownload(download);
    return state != DownloadState::eInPogress;
  });
}

// Stores the text without judging it; GetDownloadedText does that when the table is read.
void CloudDatabaseManager::SaveCompleteDownload(const CloudDownload& download) {
  const std::string folder = GetLocalStorageRoot();
  files::makeFolder(folder);
  // Record the version only if its text was written, or it would never be downloaded again.
  if (files::replace(folder + download.m_FileName + ".txt", download.m_DownloadOperation->GetText()))
    (*GetDownloadStore())[download.m_FileName] = {download.m_VersionStamp};
}

// ---- the store of downloads ----

std::string CloudDatabaseManager::GetLocalStorageRoot() const {
  // Live and staging have separate folders to match their separate stores, so a stamp from one
  // server is not taken for a file from the other.
  return m_ServerMode == eOffline ? "" : storageFolder() + (m_ServerMode == eLive ? "Live/" : "Staging/");
}

CloudDatabaseManager::DownloadStore* CloudDatabaseManager::GetDownloadStore() {
  if (m_ServerMode == eOffline) return nullptr;
  return m_ServerMode == eLive ? &m_LiveDownloads : &m_StagingDownloads;
}

void CloudDatabaseManager::LoadInternalConfig() {
  m_SettingOverrides.Clear();
  const Json config = Json::Parse(files::read(storeFile()).value_or(""));

  const int mode = config["m_ServerMode"].AsInt(eOffline);
  // An unknown mode, such as 7, becomes offline. Both modes start out equal, and
  // DBGCycleServerMode then changes just the second.
  m_ServerMode = m_NextServerMode = mode == eLive || mode == eStaging ? ServerMode(mode) : eOffline;
  // Names from the saved file are checked like those from the server, since they too become file
  // names. An entry without a stamp is dropped, so its table counts as not downloaded.
  auto read = [](DownloadStore& store, const Json& entries) {
    store.Clear();
    for (const auto& [none, entry] : entries.Members())
      if (const std::string name = entry["m_FileName"].AsText(); isTableName(name) && entry.Has("m_VersionStamp"))
        store[name] = {entry["m_VersionStamp"].AsText()};
  };
  read(m_StagingDownloads, config["m_StagingDownloads"]);
  read(m_LiveDownloads, config["m_LiveDownloads"]);

  const Json &ids = config["m_SettingOverrides"]["ids"], &values = config["m_SettingOverrides"]["values"];
  // The two lists belong together by index, so if their lengths differ, no pair can be relied on
  // and the overrides stay empty.
  if (ids.Size() != values.Size()) return;
  for (size_t i = 0; i < ids.Size(); ++i) m_SettingOverrides[ids[i].AsText()] = values[i].AsText();
}

void CloudDatabaseManager::SaveInternalConfig() const {
  auto write = [](const DownloadStore& store) {
    Json entries = Json::Array();
    for (const auto& [name, download] : store)
      entries.Add(Json::Object().Set("m_FileName", name).Set("m_VersionStamp", download.m_VersionStamp));
    return entries;
  };
  Json config = Json::Object();
  // Writes the mode for the next start, not the current one; this is how a choice in the menu
  // takes effect.
  config.Set("m_ServerMode", int(m_NextServerMode));
  config.Set("m_StagingDownloads", write(m_StagingDownloads));
  config.Set("m_LiveDownloads", write(m_LiveDownloads));
  if (!m_SettingOverrides.IsEmpty()) {
    Json ids = Json::Array(), values = Json::Array();
    for (const auto& [id, value] : m_SettingOverrides) {
      ids.Add(id);
      values.Add(value);
    }
    config.Set("m_SettingOverrides", Json::Object().Set("ids", ids).Set("values", values));
  }
  files::makeFolder(storageFolder());
  if (!files::replace(storeFile(), config.Write())) logError("Cannot write " + storeFile());
}

// ---- program versions ----

bool CloudDatabaseManager::IsNewVersionAvailable() const {
  const std::string& build = BuildVersionMarker::BUILD_VERSION();
  if (m_DatabaseAppVersion.empty() || m_DatabaseAppVersion == build) return false;
  const auto announced = split(m_DatabaseAppVersion, '.'), own = split(build, '.');
  // Parts are compared as numbers from the left, and the first difference decides: for 1.10.0
  // against our 1.9.5, the equal 1 is skipped and 10 > 9 gives true, where comparing the texts
  // would say the opposite.
  for (size_t i = 0; i < std::min(announced.size(), own.size()); ++i) {
    int theirs = 0, ours = 0;
    if (!readNumber(announced[i], theirs) || !readNumber(own[i], ours) || theirs == ours) continue;
    return theirs > ours;
  }
  return true;  // they differ only in parts that cannot be compared
}
