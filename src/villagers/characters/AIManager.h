#pragma once
#include <string>
#include <vector>

#include "economy/Person.h"
#include "engine/base/Maths.h"

class AICharacter;

// Spawns and removes the island's characters: one for each villager of the roster, five free-roaming animals, the
// animals of buildings, and now and then a bird.
class AIManager {
 public:
  void Process();        // once a frame
  void LateProcess() {}  // characters update themselves

  // These return null when the character table has no such entry or its template is missing.
  AICharacter* SpawnCharacter(const PersonPtr& person);
  AICharacter* SpawnAnimal(const std::string& id, const Ref<Building>& ownedByBuilding);
  // Spawns at most one bird in 30 seconds and ignores all other calls.
  void SpawnBird(Vector3 position);

  void DespawnCharacter(const Ref<AICharacter>& character);
  void DespawnAllCharacters();
  const std::vector<Ref<AICharacter>>& GetAllCharacters() const { return m_Characters; }

 private:
  std::vector<Ref<AICharacter>> m_Characters;
  int m_IdleAnimalsSpawned = 0;
  float m_TimeSinceBirdSpawn = 0;  // seconds
};
