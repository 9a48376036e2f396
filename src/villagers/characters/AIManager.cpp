/*
 * Spawns and removes the characters on the island and holds the list of them. Process compares the
 * people with their characters each frame and creates those that are missing, so new villagers
 * need no separate call. Spawning instantiates a template, puts it at a common point and hands
 * over its identity; the character finds its real place in its own first step. Removal goes
 * through DespawnCharacter, which keeps list and scene in agreement.
 */
#include "villagers/characters/AIManager.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "engine/base/Clock.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"
#include "villagers/characters/AIAnimal.h"
#include "villagers/characters/CharacterDatabase.h"
#include "world/Building.h"

constexpr int kIdleAnimals = 5;
constexpr float kSecondsBetweenBirds = 30;

// A person whose spawn fails still has no character and is tried again in the next frame, unlike
// the idle animals below.
void AIManager::Process() {
  if (GameWorld* world = GameWorld::GetInstance())
    for (const auto& person : world->GetPeopleManager().GetAllPeople())
      if (!person->GetAICharacter()) SpawnCharacter(person);
  // One per frame; a failed spawn counts too and is not repeated.
  if (m_IdleAnimalsSpawned < kIdleAnimals) {
    SpawnAnimal(CharacterDatabase::Instance().GetNextIdleAnimalID(), nullptr);
    m_IdleAnimalsSpawned++;
  }
  // Counts up until SpawnBird sets it back to 0.
  m_TimeSinceBirdSpawn += Clock::GetDelta();
}

// All characters spawn at the same point and move to their real positions in their first step.
static void placeAtSpawnPoint(SceneObject& object) { object.SetPosition(GameWorld::PutOnTerrain({18, 0, 6.2f})); }

// Instantiates the character's template; null when it is missing or lacks the component.
template <class Character>
static Character* instantiate(const Json& characterObject) {
  SceneObject* object = Scenes::Instantiate(characterObject["BehaviourPrefab"].AsText());
  if (!object) return nullptr;
  // An object without the wanted component is destroyed, so that no figure without a mind stays in
  // the scene. The null pointer then tells the caller that the spawn failed.
  auto* character = object->GetComponent<Character>();
  if (!character)
    object->Destroy();
  else
    placeAtSpawnPoint(*object);
  return character;
}

AICharacter* AIManager::SpawnCharacter(const PeopleManager::PersonPtr& person) {
  auto* character =
      instantiate<AICharacter>(CharacterDatabase::Instance().GetCharacterObject(person->GetCharacterType()));
  if (!character) return nullptr;
  m_Characters.push_back(character);
  character->SetPerson(person);
  // Person and character now refer to each other. This link is what stops Process from spawning a
  // second character for the same person.
  person->SetAICharacter(character);
  // A person who already has a look keeps it; only an empty id draws the next one. This has to
  // precede SetDefaults, which passes the id on.
  if (person->m_CharacterAssetID.empty())
    person->m_CharacterAssetID = CharacterDatabase::Instance().GetNextCharacterID();
  // A negative id means that no name has been assigned yet.
  if (GameWorld* world = GameWorld::GetInstance(); world && person->m_AutoNameId < 0)
    person->m_AutoNameId = world->GetPeopleManager().GetNextNameID();
  character->SetDefaults(person->m_CharacterAssetID, nullptr);
  return character;
}

// Animals share the list with the villagers but get no person. Without a building the animal
// starts at a random spot.
AICharacter* AIManager::SpawnAnimal(const std::string& id, const Ref<Building>& ownedByBuilding) {
  auto* animal = instantiate<AIAnimal>(CharacterDatabase::Instance().GetCharacterObject(id));
  if (!animal) return nullptr;
  animal->SetDefaults(id, ownedByBuilding);
  m_Characters.push_back(animal);
  return animal;
}

void AIManager::SpawnBird(Vector3 position) {
  // A request that comes too early is dropped, not queued: at 29 seconds nothing happens, and the
  // timer keeps running.
  if (m_TimeSinceBirdSpawn < kSecondsBetweenBirds) return;
  m_TimeSinceBirdSpawn = 0;
  Scenes::Instantiate("Prefabs/Effects/BillboardBird", position, identityRotation());
}

void AIManager::DespawnCharacter(const Ref<AICharacter>& character) {
  AICharacter* leaving = character.Get();  // the caller's reference may be one of our own
  // Also clears out references whose object is gone. DespawnAllCharacters depends on this: its
  // loop passes the front entry, which is removed even when empty, so the list shrinks each time.
  std::erase_if(m_Characters, [&](const auto& other) { return !other || other == leaving; });
  if (leaving) leaving->GetObject().Destroy();
}

void AIManager::DespawnAllCharacters() {
  while (!m_Characters.empty()) DespawnCharacter(m_Characters.front());
  // Lets Process spawn the idle animals again, one per frame.
  m_IdleAnimalsSpawned = 0;
}
