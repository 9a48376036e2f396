#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Ref.h"

class AICharacter;
class Building;
class Json;

// The record of one villager: the name, the work and what is carried to the store. It outlives the character on the
// island.
class Person {
 public:
  enum BuildingAllocationReason {
    eNone = 0,
    eCrafting = 1,
    eHarvesting = 2,
    eRepair = 3,
    eRemoveBuilding = 4,
    eBuildOrUpgrade = 5,
    eScavenge = 6
  };

  Person() = default;  // for loading
  explicit Person(int id, bool introduceAsNewPerson = false);

  int Id() const { return m_Id; }
  // Whether the villager works for a building or carries something to the store.
  bool IsAllocated() const;
  void AllocateToBuilding(const Ref<Building>& building, BuildingAllocationReason reason);
  void DeAllocate();
  const Ref<Building>& GetAllocatedBuilding() const { return m_AllocatedBuilding; }
  BuildingAllocationReason GetBuildingAllocationReason() const { return m_AllocationReason; }
  bool IsAtAllocatedBuilding() const;

  bool IsCarryingResource() const { return m_CarryingResourceAmount > 0 && !m_CarryingResourceID.empty(); }
  // Loads from one building within the same ten seconds get the same source key, and the store treats them as one
  // pile.
  void SetCarryingResource(const std::string& id, int amount, const Ref<Building>& from = {});
  void ClearCarryingResource();
  const std::string& GetCarryingResourceID() const { return m_CarryingResourceID; }
  int GetCarryingResourceAmount() const { return m_CarryingResourceAmount; }
  // The source key, or "".
  const std::string& GetCarryingFromBuilding() const { return m_CarryingResourceFromBuilding; }

  std::string Name() const;  // given by the player, or "Person 7"
  void SetName(const std::string& name);
  const std::string& PeopleStatusMessage() const { return m_PeopleStatusMessage; }
  void SetPeopleStatusMessage(const std::string& message) { m_PeopleStatusMessage = message; }
  std::string GetStatusText() const;
  std::string GetActionIcon() const;
  const char* GetCharacterType() const { return "CharacterA"; }

  bool IsDead() const { return m_IsDead; }
  const Ref<AICharacter>& GetAICharacter() const { return m_AICharacter; }
  void SetAICharacter(const Ref<AICharacter>& character) { m_AICharacter = character; }

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

  bool m_IsDead = false;
  int m_AutoNameId = -1;
  std::string m_CharacterAssetID;  // empty until the character is first spawned
  bool m_RevealedOnShelterMenu = true, m_RevealedInGame = true;

 private:
  int m_Id = -1;
  Ref<Building> m_AllocatedBuilding;
  BuildingAllocationReason m_AllocationReason = eNone;
  Ref<AICharacter> m_AICharacter;
  std::string m_CarryingResourceID, m_CarryingResourceFromBuilding;
  int m_CarryingResourceAmount = 0;
  std::string m_Name, m_PeopleStatusMessage;
};
using PersonPtr = std::shared_ptr<Person>;
using People = std::vector<PersonPtr>;
