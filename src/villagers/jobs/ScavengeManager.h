#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/Ref.h"

class Json;
class ScavengableBuilding;

// Keeps a minimum number of scavenging spots on the island. While there are fewer, it spawns one per interval, and
// after the player was away one for each interval that has passed.
class ScavengeManager {
 public:
  struct ScavengeSpot {
    Vector3 m_Location{0};
    std::string m_BuildingId;
  };

  ~ScavengeManager();
  void LoadSpawnLocations();
  void RemoveExcessBuildings();  // after a load; those under the fog of war are removed first
  void Process();                // once a frame
  void Reset() { PopulateSettings(); }
  void Serialize(Json& saveData) const;
  void DeSerialize(const Json& saveData);

  // ---- developer tools for laying out spawn locations ----
  void CreateDebugMenuItems();
  bool HasEnoughSpawns() const { return int(m_SpawnLocations.size()) >= m_MinScavengableCount; }
  std::vector<Ref<ScavengableBuilding>> FindAllScavengables() const;
  void FindSpawnLocations();                                        // records the positions of the existing objects
  std::map<std::string, int> GenerateSpawnLocationsReport() const;  // the number of locations of each kind
  void PopulateAllSpawnLocations(bool ignoreRestrictions);
  void ClearAllScavengableBuildings();

 private:
  void PopulateSettings();
  bool IsFree(const ScavengeSpot& spot) const;
  bool SpawnSomewhere();
  bool SpawnScavengableBuilding(const std::string& id, Vector3 position);

  static constexpr int m_UpdateFrequencySec = 15, spawnDelay = 300;  // seconds
  int m_MinScavengableCount = 5, m_SpawnTime = 10;
  // Game times in seconds. The deficit timer falls behind while the player is away and advances by one interval with
  // each spawn, so that missed spawns are made up for.
  int64_t m_NextSpawnTime = spawnDelay, m_DeficitTimer = spawnDelay, m_NextUpdateTime = 0;
  std::vector<ScavengeSpot> m_SpawnLocations;
  std::vector<Kiv::DebugMenu::Entry> m_DebugMenuEntries;
};
