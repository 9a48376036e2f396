#pragma once
#include <memory>
#include <string>
#include <vector>

#include "economy/Person.h"
#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"

class Building;
class Json;

// The records of all villagers: their names, where they work and what they carry. AIManager creates the characters on
// the island from these records.
class PeopleManager {
 public:
  using Person = ::Person;
  using PersonPtr = ::PersonPtr;
  using People = ::People;

  // ---- work ----
  // Allocates up to `number` free villagers, nearest first. Check GetAvailablePeopleCount before.
  People AllocatePeople(int number, const Ref<Building>& building, Person::BuildingAllocationReason reason);
  void DeAllocatePeople(const People& people);
  PersonPtr GetNearestNonAllocatedPerson(Vector3 position) const;
  PersonPtr GetPersonById(int id) const;
  int GetPopulationCount() const { return int(m_AllPeople.size()); }
  int GetAvailablePeopleCount() const;
  float GetAvailablePeopleRatio() const;
  float GetAllocatedPeopleRatio() const;
  const People& GetAllPeople() const { return m_AllPeople; }

  // ---- population ----
  void CreatePeople(int count, bool purchacedPerson);
  void SetPopCap(int cap) { m_PopCap = cap; }
  int GetPopCap() const { return m_PopCap; }
  void ProcessUnclaimedPeople();
  void TriggerPopulationIncrease(int numPeople, bool showPopup);
  void TriggerPopulationDecrease();
  bool DespawnIdlePerson();
  // Restarts the counts of changes when the season changes. Returns what prevents population changes at the moment, or
  // on request a report of all their conditions.
  std::string ProcessPopulationAdjustment(bool processDebugString);
  void DBGSpawnPerson() { TriggerPopulationIncrease(1, true); }
  void DBGKillIdlePerson() { DespawnIdlePerson(); }

  // ---- names and messages ----
  PersonPtr GetMessageBubblePerson(const PersonPtr& lastUsedPerson) const;
  static std::string GenerateName(int number);
  int GetNextNameID() { return ++m_NumPeopleNamed; }

  void Reset();   // replaces everybody by five new villagers
  void Unload();  // removes everybody
  void Serialize(Json& object) const;
  void DeSerialize(const Json& data);

 private:
  float ShareOfAll(int people) const;

  int m_GameDayOfLastPopulationIncrease = -1, m_GameDayOfLastPopulationDecrease = -1;
  int m_CurrentPoplationSeason = -1;
  int m_NumPopulationIncreasesThisSeason = 0, m_NumPopulationDecreasesThisSeason = 0;
  int m_AutoIncrementIndex = 0;
  People m_AllPeople;
  int m_NumPeopleNamed = 0;
  int m_PopCap = 0;
};
