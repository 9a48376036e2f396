#pragma once

class Json;

// Lets things that can be foraged appear round the island while there are few.
class ScavengeManager {
 public:
  void LoadSpawnLocations();
  void RemoveExcessBuildings();
  void Process();  // once a frame
  void Reset();
  void Serialize(Json& saveData) const;
  void DeSerialize(const Json& saveData);
};
