#include "villagers/jobs/ScavengeManager.h"

#include <algorithm>

#include "core/framework/config/GameCheats.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Random.h"
#include "engine/files/Resources.h"
#include "quests/QuestManager.h"
#include "villagers/jobs/ScavengableBuilding.h"

ScavengeManager::~ScavengeManager() {
  for (const auto& entry : m_DebugMenuEntries) Kiv::DebugMenu::Instance().RemoveDebugMenuItem(entry);
}

void ScavengeManager::PopulateSettings() {
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const QuestManager& quests = QuestManager::Instance();
  m_SpawnTime = settings.GetIntSetting("SCAVENGABLES_RESPAWN_TIME_SEC");
  m_MinScavengableCount = 5;
  if (!quests.IsTutorialQuestComplete("TutorialHarvestForest") ||
      !quests.IsTutorialQuestComplete("TutorialHarvestStream"))
    return;
  const bool isEarly =
      Economy::Instance().XpLevelTruncated() < settings.GetIntSetting("SCAVENGABLES_EARLY_GAME_XP_LEVEL");
  m_MinScavengableCount =
      settings.GetIntSetting(isEarly ? "SCAVENGABLES_MIN_COUNT_EARLY_GAME" : "SCAVENGABLES_MIN_COUNT_LATE_GAME");
}

// ---- the frame ----

void ScavengeManager::Process() {
  const int64_t now = GameClock::GetGameTime();
  if (now < m_NextUpdateTime && m_NextUpdateTime <= now + m_UpdateFrequencySec) return;
  PopulateSettings();
  m_NextSpawnTime = std::min(m_NextSpawnTime, now + m_SpawnTime);  // in case the device's clock was set back
  if (ScavengableBuilding::ScavengableCount() >= m_MinScavengableCount || GameCheats::LAYOUT_SCAVEGABLES) {
    m_NextUpdateTime = now + m_UpdateFrequencySec;
    m_NextSpawnTime = now + m_SpawnTime;
    m_DeficitTimer = now;
    return;
  }
  const bool isDue = now >= m_NextSpawnTime || now >= m_DeficitTimer + m_SpawnTime;
  if (!isDue || m_SpawnLocations.empty()) {
    m_NextUpdateTime = now + m_UpdateFrequencySec;
  } else if (SpawnSomewhere()) {  // the next check follows in the next frame
    m_NextSpawnTime = now + m_SpawnTime;
    m_DeficitTimer += m_SpawnTime;
  } else {
    m_NextUpdateTime = now + m_UpdateFrequencySec;
    m_DeficitTimer = now;
  }
}

bool ScavengeManager::IsFree(const ScavengeSpot& spot) const {
  GameWorld* world = GameWorld::GetInstance();
  return world && world->IsFreeForWildGrowth(spot.m_Location) && !world->IsUnderFog(spot.m_Location);
}

// Spawns at the first free location, starting the search at a random one.
bool ScavengeManager::SpawnSomewhere() {
  const int count = int(m_SpawnLocations.size()), first = Random::Range(0, count);
  for (int i = 0; i < count; i++) {
    const ScavengeSpot& spot = m_SpawnLocations[size_t((first + i) % count)];
    if (IsFree(spot) && SpawnScavengableBuilding(spot.m_BuildingId, spot.m_Location)) return true;
  }
  return false;
}

bool ScavengeManager::SpawnScavengableBuilding(const std::string& id, Vector3 position) {
  GameWorld* world = GameWorld::GetInstance();
  const Ref<Building> object = world ? world->SpawnBuilding(id, position) : nullptr;
  if (!object) return false;
  object->SetPlacedByPlayer(false);
  object->ConfirmPlacement();
  // A placement that the rules refuse removes the building again.
  if (!object || !object->HasBeenPlaced()) return false;
  object->CompleteBuild();
  return true;
}

// ---- loading and saving ----

void ScavengeManager::LoadSpawnLocations() {
  MD5TextFile file;
  if (const auto text = Resources::LoadText("Database/ScavengeLayout")) file.LoadDataFromBuffer(*text);
  if (!file.IsDataLoaded()) return;
  const Json layout = Json::Parse(file.GetData());
  const Json& spawns = SaveGameFormat::GetProperty(layout, "Spawns");
  if (!spawns.IsArray()) return;
  m_SpawnLocations.clear();
  for (const auto& [name, spot] : spawns.Members())
    m_SpawnLocations.push_back({{spot["x"].AsFloat(), spot["y"].AsFloat(), spot["z"].AsFloat()}, spot["id"].AsText()});
}

void ScavengeManager::RemoveExcessBuildings() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  PopulateSettings();
  std::vector<Ref<ScavengableBuilding>> rest = FindAllScavengables();
  int busy = 0;  // spots with a job are kept
  const auto remove = [&](const Ref<ScavengableBuilding>& object) {
    if (object->HasInProgressAction() || object->HasHarvestAction())
      busy++;
    else
      world->RemoveBuilding(object);
  };
  for (size_t i = rest.size(); i-- > 0;) {
    if (!world->IsUnderFog(rest[i]->GetPosition())) continue;
    remove(rest[i]);
    rest.erase(rest.begin() + ptrdiff_t(i));
  }
  while (!rest.empty() && busy + int(rest.size()) > m_MinScavengableCount) {
    const auto chosen = rest.begin() + Random::Range(0, int(rest.size()));
    remove(*chosen);
    rest.erase(chosen);
  }
}

void ScavengeManager::Serialize(Json& saveData) const {
  if (!GameCheats::LAYOUT_SCAVEGABLES) saveData.Set("SCAVNSPAWN", m_NextSpawnTime);
}

void ScavengeManager::DeSerialize(const Json& saveData) {
  constexpr int64_t kLatest = int64_t(1) << 40;  // keeps the sums from overflowing after a damaged save
  if (const Json& next = saveData["SCAVNSPAWN"]; !next.IsMissing())
    m_NextSpawnTime = m_DeficitTimer = std::clamp<int64_t>(next.AsInt64(), 0, kLatest);
  PopulateSettings();
}

// ---- for developers ----

void ScavengeManager::CreateDebugMenuItems() {
  const auto add = [this](const char* title, std::function<void()> command) {
    m_DebugMenuEntries.push_back(Kiv::DebugMenu::Instance().AddDebugMenuItem("SCAVENGE", title, std::move(command)));
  };
  add("Load Layout", [this] {
    LoadSpawnLocations();
    PopulateAllSpawnLocations(true);
  });
  add("Save Layout", [] {});
  add("Clear Layout", [this] {
    ClearAllScavengableBuildings();
    m_SpawnLocations.clear();
  });
  add("Report", [this] {
    for (const auto& [id, count] : GenerateSpawnLocationsReport()) {
      const std::string number = std::to_string(count);
      Kiv::Debug::Log(std::string(3 - std::min<size_t>(number.size(), 3), '0'), number, " x ", id);
    }
  });
}

std::vector<Ref<ScavengableBuilding>> ScavengeManager::FindAllScavengables() const {
  std::vector<Ref<ScavengableBuilding>> found;
  if (GameWorld* world = GameWorld::GetInstance())
    for (const Ref<Building>& building : world->GetAllBuildings())
      if (auto* object = dynamic_cast<ScavengableBuilding*>(building.Get())) found.push_back(object);
  return found;
}

void ScavengeManager::FindSpawnLocations() {
  m_SpawnLocations.clear();
  for (const auto& object : FindAllScavengables())
    m_SpawnLocations.push_back({object->GetPosition(), object->GetDatabaseID()});
}

std::map<std::string, int> ScavengeManager::GenerateSpawnLocationsReport() const {
  std::map<std::string, int> report;
  for (const ScavengeSpot& spot : m_SpawnLocations) report[spot.m_BuildingId]++;
  return report;
}

void ScavengeManager::PopulateAllSpawnLocations(bool ignoreRestrictions) {
  ClearAllScavengableBuildings();
  for (const ScavengeSpot& spot : m_SpawnLocations)
    if (ignoreRestrictions || IsFree(spot)) SpawnScavengableBuilding(spot.m_BuildingId, spot.m_Location);
}

void ScavengeManager::ClearAllScavengableBuildings() {
  for (const auto& object : FindAllScavengables()) GameWorld::GetInstance()->RemoveBuilding(object);
}
