/*
 * Owns the list of villagers, assigns them to buildings, picks speakers for message bubbles, and
 * saves and restores the population. Whether a villager is free is asked of the villager each
 * time, so there is no second count to keep in step. Ids come from a counter that moves past the
 * highest loaded id, because buildings find their workers by id. Both a reset and a load leave at
 * least the minimum population.
 */
#include "economy/PeopleManager.h"

#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Json.h"
#include "presentation/camera/CameraController.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterDatabase.h"
#include "world/Building.h"

using Person = PeopleManager::Person;

// ---- work ----

PeopleManager::PersonPtr PeopleManager::GetNearestNonAllocatedPerson(Vector3 position) const {
  constexpr float kWithoutCharacter = 100000000;  // a distance that sorts last
  PersonPtr nearest;
  float nearestDistance = 0;
  for (const PersonPtr& person : m_AllPeople) {
    if (person->IsAllocated()) continue;
    const Ref<AICharacter>& character = person->GetAICharacter();
    const float thisDistance = character ? distance(character->GetObject().GetPosition(), position) : kWithoutCharacter;
    // The first free person is accepted at any distance, so someone without a character is still
    // chosen when nobody else is free. On a tie the earlier person stays.
    if (nearest && thisDistance >= nearestDistance) continue;
    nearest = person;
    nearestDistance = thisDistance;
  }
  return nearest;
}

// May return fewer people than requested, and none without a building, so callers must check the
// size of the result.
PeopleManager::People PeopleManager::AllocatePeople(int number, const Ref<Building>& building,
                                                    Person::BuildingAllocationReason reason) {
  People allocated;
  if (!building) return allocated;
  for (int i = 0; i < number; i++) {
    // Each round searches again and relies on AllocateToBuilding to make the person count as
    // allocated. Otherwise the same person would be found twice.
    const PersonPtr person = GetNearestNonAllocatedPerson(building->GetEntryPointPosition());
    if (!person) {
      Kiv::Debug::LogWarning("Could not allocate enough people");
      break;
    }
    person->AllocateToBuilding(building, reason);
    allocated.push_back(person);
  }
  return allocated;
}

void PeopleManager::DeAllocatePeople(const People& people) {
  for (const PersonPtr& person : people) {
    // The person is looked up by id, so the change reaches the villager in the current list even
    // if the caller holds an older object.
    if (const PersonPtr listed = GetPersonById(person->Id()))
      listed->DeAllocate();
    else
      Kiv::Debug::LogError("Could not deallocate person ", person->Id(), " as they do not exist!");
  }
}

PeopleManager::PersonPtr PeopleManager::GetPersonById(int id) const {
  for (const PersonPtr& person : m_AllPeople)
    if (person->Id() == id) return person;
  return nullptr;
}

int PeopleManager::GetAvailablePeopleCount() const {
  // Not cached, because buildings deallocate their workers without notifying this manager.
  return int(std::count_if(m_AllPeople.begin(), m_AllPeople.end(),
                           [](const PersonPtr& person) { return !person->IsAllocated(); }));
}

// An empty population gives 0 instead of a division by zero. With 5 of 20 people free, the
// available ratio is 0.25 and the allocated ratio 0.75.
float PeopleManager::ShareOfAll(int people) const {
  return m_AllPeople.empty() ? 0 : float(people) / float(m_AllPeople.size());
}
float PeopleManager::GetAvailablePeopleRatio() const { return ShareOfAll(GetAvailablePeopleCount()); }
float PeopleManager::GetAllocatedPeopleRatio() const {
  return ShareOfAll(GetPopulationCount() - GetAvailablePeopleCount());
}

// ---- names and messages ----

std::string PeopleManager::GenerateName(int number) { return phrase("Person") + " " + std::to_string(number); }

// Searches from the newest villager to the oldest and skips the last speaker, those without a
// character and those inside a building. The result is null if nobody fits.
PeopleManager::PersonPtr PeopleManager::GetMessageBubblePerson(const PersonPtr& lastUsedPerson) const {
  const CameraController* view = CameraController::GetInstance();
  const auto isInTheMiddle = [](float x) { return x > 0.2f && x < 0.8f; };
  for (auto person = m_AllPeople.rbegin(); person != m_AllPeople.rend(); ++person) {
    const Ref<AICharacter>& character = (*person)->GetAICharacter();
    if (*person == lastUsedPerson || !character || character->IsInsideBuilding()) continue;
    // Someone not yet revealed is taken even when off screen; the others must be in view.
    if (!(*person)->m_RevealedInGame) return *person;
    if (!view || !view->GetCamera()) continue;
    // The position must lie in the middle 60 percent of the view on both axes, so x = 0.5 with y =
    // 0.9 is rejected.
    const Vector3 position = view->GetCamera()->WorldToViewport(character->GetObject().GetPosition());
    if (isInTheMiddle(position.x) && isInTheMiddle(position.y)) return *person;
  }
  return nullptr;
}

// ---- creation and saving ----

void PeopleManager::CreatePeople(int count, bool purchacedPerson) {
  for (int i = 0; i < count; i++)
    m_AllPeople.push_back(std::make_shared<Person>(m_AutoIncrementIndex++, purchacedPerson));
}

void PeopleManager::Reset() {
  Unload();
  CreatePeople(GameConfig::MIN_NUM_OF_PEOPLE, false);
}

// The id counter is not reset, so people created afterwards continue with higher ids.
void PeopleManager::Unload() {
  m_AllPeople.clear();
  m_NumPeopleNamed = 0;
}

void PeopleManager::Serialize(Json& object) const {
  Json people = Json::Array();
  for (const PersonPtr& person : m_AllPeople) {
    Json record = Json::Object();
    person->Serialize(record);
    people.Add(std::move(record));
  }
  // These keys are translated by GetOptimisedID, while the two set directly below keep their plain
  // names. DeSerialize reads each key the same way, so both methods must change together.
  const auto set = [&](const char* key, Json value) {
    object.Set(SaveGameFormat::GetOptimisedID(key), std::move(value));
  };
  object.Set("NumNamesIDsUsed", m_NumPeopleNamed);
  object.Set("CharacterAssignmentIndex", CharacterDatabase::Instance().GetCharacterAssignmentIndex());
  set("People", std::move(people));
  set("PeopleIndex", m_AutoIncrementIndex);
  set("GameDayOfLastPopulationIncrease", m_GameDayOfLastPopulationIncrease);
  set("GameDayOfLastPopulationDecrease", m_GameDayOfLastPopulationDecrease);
  set("CurrentPoplationSeason", m_CurrentPoplationSeason);
  set("NumPopulationIncreasesThisSeason", m_NumPopulationIncreasesThisSeason);
  set("NumPopulationDecreasesThisSeason", m_NumPopulationDecreasesThisSeason);
}

// Ids count up, so a valid one must be small enough for future villagers to get higher ones.
static bool isSensibleId(int id) { return id >= 0 && id < 1 << 30; }

// The list is not cleared here. Villagers already in it stay, and loaded records with the same ids
// are dropped, so Unload must come first when a save should replace the population.
void PeopleManager::DeSerialize(const Json& data) {
  m_GameDayOfLastPopulationIncrease = m_GameDayOfLastPopulationDecrease = m_CurrentPoplationSeason = -1;
  m_NumPopulationIncreasesThisSeason = m_NumPopulationDecreasesThisSeason = 0;

  // A missing number reads as -1, which is not sensible, so the current count stays.
  if (const int named = data["NumNamesIDsUsed"].AsInt(-1); isSensibleId(named)) m_NumPeopleNamed = named;
  if (data.Has("CharacterAssignmentIndex"))
    CharacterDatabase::Instance().SetCharacterAssignmentIndex(data["CharacterAssignmentIndex"].AsInt());
  if (const Json& people = SaveGameFormat::GetProperty(data, "People"); people.IsArray()) {
    for (const auto& [name, record] : people.Members()) {
      const auto person = std::make_shared<Person>();
      person->DeSerialize(record);
      // Buildings find their workers by id, so records without a unique id are dropped.
      if (isSensibleId(person->Id()) && !GetPersonById(person->Id())) m_AllPeople.push_back(person);
    }
    // The field's own value is the fallback, so a missing key keeps the default set above.
    const auto read = [&](const char* key, int& field) { field = SaveGameFormat::GetProperty(data, key).AsInt(field); };
    read("PeopleIndex", m_AutoIncrementIndex);
    read("GameDayOfLastPopulationIncrease", m_GameDayOfLastPopulationIncrease);
    read("GameDayOfLastPopulationDecrease", m_GameDayOfLastPopulationDecrease);
    read("CurrentPoplationSeason", m_CurrentPoplationSeason);
    read("NumPopulationIncreasesThisSeason", m_NumPopulationIncreasesThisSeason);
    read("NumPopulationDecreasesThisSeason", m_NumPopulationDecreasesThisSeason);
    // New ids must be unique even if the saved index is wrong.
    if (!isSensibleId(m_AutoIncrementIndex)) m_AutoIncrementIndex = 0;
    // With a saved index of 5 and a highest id of 11, the index becomes 12. The limit on ids keeps
    // the addition from overflowing.
    for (const PersonPtr& person : m_AllPeople) m_AutoIncrementIndex = std::max(m_AutoIncrementIndex, person->Id() + 1);
  }
  // This comes after the index is corrected, so the added people get ids that no loaded villager
  // has. It also covers a save without a list of people.
  if (const int missing = GameConfig::MIN_NUM_OF_PEOPLE - GetPopulationCount(); missing > 0) {
    Kiv::Debug::LogWarning("Population too low! Adding ", missing);
    CreatePeople(missing, false);
  }
}
