#pragma once
#include <string>
#include <vector>

#include "economy/PeopleManager.h"

class AICharacter;

// Spawns the island's characters: one for each villager of the roster, a few free-roaming animals, the animals of
// buildings, and an occasional bird that takes off.
class AIManager {
 public:
  void Process();        // once a frame
  void LateProcess() {}  // characters update themselves

  // Null when the character table or a template lacks something.
  AICharacter* SpawnCharacter(const PeopleManager::PersonPtr& person);
  AICharacter* SpawnAnimal(const std::string& id, const Ref<Building>& ownedByBuilding);
  // One at most in half a minute, however many are asked for.
  void SpawnBird(Vector3 position);

  void DespawnCharacter(const Ref<AICharacter>& character);
  void DespawnAllCharacters();
  const std::vector<Ref<AICharacter>>& GetAllCharacters() const { return m_Characters; }

 private:
  std::vector<Ref<AICharacter>> m_Characters;
  int m_IdleAnimalsSpawned = 0;
  float m_TimeSinceBirdSpawn = 0;  // seconds
};
