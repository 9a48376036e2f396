#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/Ref.h"

class Json;
class ScavengableBuilding;

// Lets things that can be foraged appear round the island while there are few: one after each pause, and after a time
// away as many as the pauses since then would have brought.
class ScavengeManager {
 public:
  struct ScavengeSpot {
    Vector3 m_Location{0};
    std::string m_BuildingId;
  };

  ~ScavengeManager();
  void LoadSpawnLocations();
  void RemoveExcessBuildings();  // after a load: those that clouds cover first
  void Process();                // once a frame
  void Reset() { PopulateSettings(); }
  void Serialize(Json& saveData) const;
  void DeSerialize(const Json& saveData);

  // ---- for developers who lay out the places ----
  void CreateDebugMenuItems();
  bool HasEnoughSpawns() const { return int(m_SpawnLocations.size()) >= m_MinScavengableCount; }
  std::vector<Ref<ScavengableBuilding>> FindAllScavengables() const;
  void FindSpawnLocations();                                        // where such things stand now
  std::map<std::string, int> GenerateSpawnLocationsReport() const;  // places by kind
  void PopulateAllSpawnLocations(bool ignoreRestrictions);
  void ClearAllScavengableBuildings();

 private:
  void PopulateSettings();
  bool IsFree(const ScavengeSpot& spot) const;
  bool SpawnSomewhere();
  bool SpawnScavengableBuilding(const std::string& id, Vector3 position);

  static constexpr int m_UpdateFrequencySec = 15, spawnDelay = 300;  // seconds
  int m_MinScavengableCount = 5, m_SpawnTime = 10;
  // Game times. The deficit runs behind the clock while the player is away, and each object that appears moves it on.
  int64_t m_NextSpawnTime = spawnDelay, m_DeficitTimer = spawnDelay, m_NextUpdateTime = 0;
  std::vector<ScavengeSpot> m_SpawnLocations;
  std::vector<Kiv::DebugMenu::Entry> m_DebugMenuEntries;
};
