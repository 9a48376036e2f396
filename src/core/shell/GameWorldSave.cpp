// Saving the village, its backups, and the choice of what to load.
#include <algorithm>
#include <cctype>
#include <ctime>
#include <utility>

#include "core/framework/config/GameConfig.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGame.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "core/shell/SaveMonitor.h"
#include "economy/Economy.h"
#include "economy/OwedReward.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "economy/TechTree.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "quests/QuestManager.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/shared/MenuLayerParticles.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/purchases/IAPManager.h"
#include "villagers/characters/AIManager.h"
#include "villagers/jobs/ScavengeManager.h"
#include "world/Building.h"
#include "world/DynamicWallManager.h"
#include "world/ObstacleManager.h"
#include "world/WeatherManager.h"

static constexpr int kSecondsBetweenBackups = 300;  // of game time
// Includes the backup just written, so PruneBackups keeps nine others.
static constexpr size_t kMaxBackups = 10;
static constexpr uint64_t kMaxBackupSize = 64 << 20;  // larger files cannot be villages and might not fit into memory

// ---- requests ----

std::string GameWorld::GameDefaultSavePath() {
  return Device::GetSaveFolder() + "/" + GameConfig::GAME_WORLD_DEFAULT_FILE_NAME;
}

// Only raises a flag, so several requests within one interval end in a single save by StepSaving.
// Requests made during a load or after an unload by hand are dropped, not kept for later.
void GameWorld::RequestAutoSave() {
  if (m_AutoSave && IsFullyLoaded() && !m_IsUnloadedByHand) m_SaveRequested = true;
}

bool GameWorld::ForceSaveNow() {
  MenuLayerHUDProgressIndicators::CreditXPInFlight();
  const bool isSaved = SaveWorld(GameDefaultSavePath(), true, true);
  // The profile is saved first in this condition, so it is written even when the village could not
  // be.
  return PlayerProfile::Instance().Save() && isSaved;
}

// An autosave is built in one frame and written two frames later, so that no frame does both.
void GameWorld::StepSaving(float delta) {
  m_SaveLimitTimer -= delta;
  // A document that still waits to be written blocks the next one. Otherwise a new request could
  // replace it and start its delay again.
  if (m_SaveLimitTimer <= 0 && m_SaveRequested && m_JSaveData.IsMissing()) {
    m_SaveRequested = false;
    SaveWorld(GameDefaultSavePath(), false, true);
    PlayerProfile::Instance().Save();
  }
  if (m_JSaveData.IsMissing()) return;
  // For an autosave, SaveWorld has set the counter to 2 earlier in the same frame. It drops to 1
  // now and to 0 in the next frame, and the frame after that writes.
  if (m_CommitSaveDelayFrames >= 1)
    m_CommitSaveDelayFrames--;
  else
    CommitSaveDataToDisk(true);
}

// Without writeToDiskNow, true means only that the document was built. StepSaving writes it later
// and then asks for a backup whatever writeBackupToo says.
bool GameWorld::SaveWorld(const std::string& fileName, bool writeToDiskNow, bool writeBackupToo) {
  if (!IsFullyLoaded() || m_IsUnloadedByHand) {
    Kiv::Debug::Log("Load is incomplete and we are trying to save already!");
    return false;
  }
  m_JSaveData = GenerateSaveGame();
  m_CommitSaveDelayFrames = 2;
  m_SaveFilePath = fileName;
  // Forced saves restart the interval too, so an autosave requested just after one has to wait.
  m_SaveLimitTimer = m_MaxSaveFreq;
  return !writeToDiskNow || CommitSaveDataToDisk(writeBackupToo);
}

// ---- the document ----

Json GameWorld::GenerateSaveGame() {
  const auto sectionOf = [](auto& owner) {
    Json section = Json::Object();
    owner.Serialize(section);
    return section;
  };
  Json document = Json::Object();
  const auto add = [&document](const char* name, Json section) {
    document.Set(SaveGameFormat::GetOptimisedID(name), std::move(section));
  };
  add("Advertising", sectionOf(AdvertisingManager::Instance()));
  add("DailyRewards", sectionOf(DailyRewardsManager::Instance()));
  if (Json purchases = sectionOf(IAPManager::Instance()); purchases.Size() > 0) add("Purchases", std::move(purchases));
  add("PeopleManager", sectionOf(*m_PeopleManager));
  add("Obstacles", sectionOf(*m_ObstacleManager));
  add("Economy", sectionOf(Economy::Instance()));
  add("Weather", sectionOf(WeatherManager::Instance()));
  add("Scavenge", sectionOf(*m_ScavengeManager));
  add("Stats", sectionOf(StatsManager::Instance()));
  add("CampQuests", sectionOf(QuestManager::Instance()));
  add("Achievements", sectionOf(AchievementsDatabase::Instance()));
  Json buildings = Json::Array();
  for (const Ref<Building>& building : m_AllBuildings)
    if (building && building->HasBeenPlaced()) buildings.Add(building->Serialize());
  for (const Json& saved : m_UnspawnedBuildings) buildings.Add(saved);
  // Written even when the list is empty, because ReadWorldDocument recognises a village by this
  // array.
  add("Buildings", std::move(buildings));
  return document;
}

bool GameWorld::CommitSaveDataToDisk(bool writeBackupToo) {
  if (m_JSaveData.IsMissing()) {
    Kiv::Debug::Log("SAVE GAME ABORTED BAD DATA!");
    return false;
  }
  MD5TextFile file;
  file.GenerateData(m_JSaveData.Write());
  m_CommitSaveDelayFrames = 0;
  // The text is already in the file object. Emptying the document lets StepSaving build the next
  // one, even if the write below fails.
  m_JSaveData = {};
  const bool isWritten = Device::ClaimSaveFolder() && file.WriteData(m_SaveFilePath);
  if (!SaveMonitor::Instance().Record(m_SaveFilePath, isWritten)) {
    m_SaveRequested = true;  // try again after the usual interval
    return false;
  }
  const int64_t sinceBackup = GameClock::GetGameTime() - m_LastBackupTime;
  // The time starts at -1, so the first save that asks for a backup gets one. After a backup at
  // 1000, a save at 1300 is not due but one at 1301 is. A negative difference means that the game
  // clock went back; without that test, backups would stop until it had caught up.
  const bool isDue = m_LastBackupTime < 0 || sinceBackup > kSecondsBetweenBackups || sinceBackup < 0;
  if (writeBackupToo && isDue) WriteBackup(file);
  return true;
}

// ---- backups ----

static std::string backupFolder() { return Device::GetSaveFolder() + "/Backups/"; }

// Whether a path is one that GetBackupSavePath returned. The save folder can be any folder that the player chose, so
// its Backups may hold other files. A village in one of them can be loaded, but they are never renamed or deleted.
static bool isOwnBackup(std::string_view path) {
  // Each 0 stands for any digit and the rest must match exactly, length included:
  // 12345678_9012.dat passes, village.dat does not. A bare name works as well as a path, because
  // without a slash the search result wraps round to position 0.
  constexpr std::string_view kPattern = "00000000_0000.dat";
  return std::ranges::equal(path.substr(path.rfind('/') + 1), kPattern, [](char c, char expected) {
    return expected == '0' ? std::isdigit(uint8_t(c)) != 0 : c == expected;
  });
}

// The name is only exact to the minute, so a second backup within the same minute replaces the
// first. Names begin with the day and do not sort by age, which is why backupsNewestFirst goes by
// modification time.
std::string GameWorld::GetBackupSavePath() {
  files::makeFolder(backupFolder());
  const CalendarDate now = localCalendar();
  char name[32];
  std::snprintf(name, sizeof name, "%02d%02d%04d_%02d%02d.dat", now.day, now.month, now.year, now.hour, now.minute);
  return backupFolder() + name;
}

// A backup with a date in the future was written while the clock was wrong. It sorts after all others.
static std::vector<std::string> backupsNewestFirst() {
  constexpr double kClockSlack = 60;  // seconds
  const double latest = double(std::time(nullptr)) + kClockSlack;
  std::vector<files::Entry> entries = files::list(backupFolder());
  // The flag is compared before the time, and true sorts first here. If latest is 1000, files from
  // 900, 950 and 2000 come out as 950, 900, 2000.
  std::ranges::sort(entries, std::greater(),
                    [&](const files::Entry& entry) { return std::pair(entry.modified <= latest, entry.modified); });
  std::vector<std::string> paths;
  for (const files::Entry& entry : entries)
    if (entry.name.ends_with(".dat") && entry.size <= kMaxBackupSize) paths.push_back(backupFolder() + entry.name);
  return paths;
}

void GameWorld::WriteBackup(const MD5TextFile& file) {
  const std::string path = GetBackupSavePath();
  if (std::ranges::count(m_ProtectedBackups, path)) return;  // the next save will have another name
  // Set before the write, so a failed backup also waits for the full interval instead of being
  // tried again with every save.
  m_LastBackupTime = GameClock::GetGameTime();
  if (file.WriteData(path))
    PruneBackups(path);
  else
    logError("BACKUP FAILED : " + path + " could not be written");
}

void GameWorld::PruneBackups(const std::string& justWritten) const {
  std::vector<std::string> others = backupsNewestFirst();
  std::erase_if(others, [&](const std::string& path) {
    return !isOwnBackup(path) || path == justWritten || std::ranges::count(m_ProtectedBackups, path);
  });
  // The new backup is not in this list, so starting at index 9 leaves ten in all. Protected
  // backups and the player's own files are not counted, so the folder can hold more.
  for (size_t i = kMaxBackups - 1; i < others.size(); i++) files::remove(others[i]);

  // Unfinished backups are left behind if the program is killed while it writes one.
  for (const files::Entry& entry : files::list(backupFolder())) {
    std::string_view name = entry.name;
    if (!name.ends_with(files::kUnfinished)) continue;
    name.remove_suffix(files::kUnfinished.size());
    if (isOwnBackup(name)) files::remove(backupFolder() + entry.name);
  }
}

// If the village cannot be saved at the moment, the save already on disk is copied as it is.
// Having no save file counts as success, since there is nothing to lose.
bool GameWorld::ArchiveSave() {
  const std::string save = GameDefaultSavePath();
  const bool canBeSaved = IsFullyLoaded() && !m_IsUnloadedByHand;
  if (canBeSaved && !ForceSaveNow()) return false;
  return !files::isTaken(save) || files::copyAside(save, "replaced").has_value();
}

// Each call requests the next older backup. With two of them, the first call takes index 0, the
// second index 1, and the third returns false. The file is not checked here: if it proves
// unreadable, ReadWorldDocument calls this again.
bool GameWorld::AttemptBackupRestore() {
  const std::vector<std::string> backups = backupsNewestFirst();
  m_ProtectedBackups = backups;
  if (size_t(m_RestoreBackupAttempts) >= backups.size()) return false;
  RequestLoad(backups[size_t(m_RestoreBackupAttempts++)], false);
  return true;
}

// ---- loading ----

void GameWorld::RequestLoad(std::string path, bool fromResources) {
  m_ToLoadPath = std::move(path);
  m_LoadFromResources = fromResources;
  m_LoadState = eWaitForLoadScreen;
  m_IsPerformingReset = false;
  // A save that was not written yet belongs to the previous world.
  m_JSaveData = {};
  m_SaveRequested = false;
  m_IsUnloadedByHand = false;
}

void GameWorld::LoadPlayersDefaultSaveGame() { RequestLoad(GameDefaultSavePath(), false); }
void GameWorld::LoadWorld(const std::string& fileName) { RequestLoad(fileName, false); }

void GameWorld::LoadWorldFromResources(const std::string& path) {
  Economy::Instance().ResetEconomy();
  RequestLoad(path, true);
}

void GameWorld::LoadDefaultWorld() {
  LoadWorldFromResources("Levels/defaultWorld");
  // Must come after the request, because RequestLoad clears this flag.
  m_IsPerformingReset = true;
  QuestManager::Instance().SetUpdatesEnabled(false);
}

// Returns true only when m_LoadingJSON holds a village. On false, another load has usually been
// requested: first the backups in turn, then the built-in world. Only a failure of a built-in
// world ends the chain.
bool GameWorld::ReadWorldDocument() {
  MD5TextFile file;
  m_LoadingJSON = {};
  if (m_LoadFromResources) {
    if (const auto text = Resources::LoadText(m_ToLoadPath)) file.LoadDataFromBuffer(*text);
  } else {
    file.LoadData(m_ToLoadPath);
  }
  const bool wasBuiltIn = std::exchange(m_LoadFromResources, false);
  // Built-in worlds are accepted without a valid checksum. Any other file that fails it leaves the
  // document empty, and so fails the test for buildings below.
  if (wasBuiltIn || file.IsCheckSumValid()) m_LoadingJSON = Json::Parse(file.GetData());
  m_NumJsonBuildingsLoaded = 0;
  // Other files, such as the player's profile, have the same format, but only a village has a list of buildings.
  if (SaveGameFormat::GetProperty(m_LoadingJSON, "Buildings").IsArray()) return true;

  // Nothing is left to fall back on here. Requesting the default world again could repeat the same
  // failure forever.
  if (wasBuiltIn) {
    Device::AbortWithoutData(m_ToLoadPath);
    m_LoadState = eNone;
    return false;
  }
  // Skipped when a backup fails on a later pass, so that m_HasLostSave keeps what was found out
  // about the save itself.
  if (m_ToLoadPath == GameDefaultSavePath()) m_HasLostSave = SaveGame::SetAsideUnloadable(m_ToLoadPath);
  logInfo("Could not load save game ( it probably doesn't exist yet ) Loading default layout");
  if (AttemptBackupRestore()) {
    logInfo("Attempting to load backup m_ToLoadPath = " + m_ToLoadPath);
    SaveMonitor::Instance().SetLoadFailure("LoadFailed_Msg");
  } else {
    logInfo("No valid backups to restore from, this must be a fresh install");
    // They are all that is left of the old village. Without another name, the backups of the new one would replace
    // them.
    for (const std::string& backup : m_ProtectedBackups)
      if (isOwnBackup(backup)) m_HasLostSave |= SaveGame::SetAsideUnloadable(backup);
    SaveMonitor::Instance().SetLoadFailure(m_HasLostSave ? "VillageLost_Msg" : nullptr);
    LoadDefaultWorld();
  }
  return false;
}

void GameWorld::UnloadWorld() {
  m_IsUnloading = true;
  m_DraggingBuilding = m_SelectedBuilding = {};
  DynamicWallManager::Instance().Reset();
  WeatherManager::Instance().Unload();
  QuestManager::Instance().Unload();
  StatsManager::Instance().Reset();
  m_AIManager->DespawnAllCharacters();
  m_PeopleManager->Unload();
  while (!m_AllBuildings.empty()) {
    const Ref<Building> building = m_AllBuildings.front();
    if (building) RemoveBuilding(building);
    // Drops the entry if RemoveBuilding left it in the list, or if the reference was empty.
    // Without this the loop might never end.
    if (!m_AllBuildings.empty() && m_AllBuildings.front() == building) m_AllBuildings.erase(m_AllBuildings.begin());
  }
  TechTree::Instance().Reset();
  m_WorldStatePollDirty = true;
  m_UnspawnedBuildings.clear();
  m_ObstacleManager->Reset();
  OwedReward::ForgetAll();
  MenuLayerHUDProgressIndicators::OnWorldUnloaded();
  if (MenuLayerParticles* flying = MenuLayerParticles::GetInstance()) flying->DropPendingRewards();
  m_IsUnloading = false;
  // A developer command emptied the village. This must not overwrite the player's save.
  if (IsFullyLoaded()) m_IsUnloadedByHand = true;
}

// Works on the village as it stands: it requests no load and does not call RemoveBuilding, but has
// the buildings repaired.
void GameWorld::ResetAllProgress() {
  WeatherManager::Instance().Reset();
  Economy::Instance().ResetEconomy();
  m_PeopleManager->Reset();
  m_ScavengeManager->Reset();
  QuestManager::Instance().Reset();
  QuestManager::Instance().ResetTutorial();
  StatsManager::Instance().Reset();
  StatsManager::Instance().ResetByBuilding();
  Building::RepairAllBuildings();
}
