/*
 * Keeps two separate facts about a villager, the building worked for and the load carried; either
 * one makes the villager count as allocated. The status text and the icon put the load before the
 * building. Saving writes the identity and the load but not the building or its reason, so a
 * loaded record has no building until AllocateToBuilding is called.
 */
#include "economy/Person.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "engine/base/Random.h"
#include "engine/files/Json.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

Person::Person(int id, bool introduceAsNewPerson)
    : m_RevealedOnShelterMenu(!introduceAsNewPerson), m_RevealedInGame(!introduceAsNewPerson), m_Id(id) {}

// ---- work ----

bool Person::IsAllocated() const { return m_AllocatedBuilding || IsCarryingResource(); }

void Person::AllocateToBuilding(const Ref<Building>& building, BuildingAllocationReason reason) {
  m_AllocatedBuilding = building;
  m_AllocationReason = reason;
}

// The load stays, so a villager who still carries something counts as allocated until
// ClearCarryingResource.
void Person::DeAllocate() {
  m_AllocatedBuilding = {};
  m_AllocationReason = eNone;
  // A record can exist without a character, for example before the first spawn.
  if (m_AICharacter) m_AICharacter->SetInsideBuilding(false);
}

bool Person::IsAtAllocatedBuilding() const {
  return m_AllocatedBuilding && m_AICharacter && m_AllocatedBuilding->IsCharacterAtBuilding(*m_AICharacter);
}

// ---- loads ----

void Person::SetCarryingResource(const std::string& id, int amount, const Ref<Building>& from) {
  m_CarryingResourceID = id;
  m_CarryingResourceAmount = amount;
  // Without a source building the key stays empty, so no key of an earlier load survives.
  m_CarryingResourceFromBuilding.clear();
  if (from) {
    const Vector3 origin = from->GetSavePos();
    // The position tells apart two buildings that share a database ID.
    m_CarryingResourceFromBuilding = from->GetDatabaseID() + "(" + std::to_string(origin.x) + "," +
                                     std::to_string(origin.z) + ")" + std::to_string(GameClock::GetGameTime() / 10);
  }
}

void Person::ClearCarryingResource() { SetCarryingResource("", 0); }

// ---- words ----

std::string Person::Name() const { return m_Name.empty() ? PeopleManager::GenerateName(m_AutoNameId) : m_Name; }

// An automatic name is not stored, so that it follows the language. Older saves contain some, in any language.
void Person::SetName(const std::string& name) {
  // With m_AutoNameId 7, "Person 7" ends in " 7" and the rest is the phrase "Person", so nothing
  // is stored. "Person 8" does not match and is kept as a given name.
  const std::string number = " " + std::to_string(m_AutoNameId);
  const bool isAutomatic = name.ends_with(number) && isPhraseOf("Person", name.substr(0, name.size() - number.size()));
  m_Name = isAutomatic ? "" : name;
}

std::string Person::GetStatusText() const {
  std::string place = m_AllocatedBuilding ? phrase(m_AllocatedBuilding->GetDatabaseID()) : "";
  if (place.empty()) place = phrase("CampFire");

  std::string activity;
  const std::string load = m_CarryingResourceAmount > 0 ? phrase(m_CarryingResourceID) : "";
  // A load whose phrase is empty falls through to the action of the building.
  if (!load.empty()) {
    activity = phraseWith("CarryingResource", {load});
    place = phrase("Store");
  } else if (m_AllocatedBuilding) {
    const std::string action = m_AllocatedBuilding->GetCurrentActionName(*this);
    activity = phrase(action, action);
  }
  // Drawn anew on each call, so the words can change while the state does not.
  if (activity.empty()) activity = phrase("IdleStatus" + std::to_string(Random::Range(0, 10)));
  return place + " : " + activity;
}

std::string Person::GetActionIcon() const {
  if (m_CarryingResourceAmount > 0) return Economy::Instance().GetHUDresourceIconPath(m_CarryingResourceID);
  return m_AllocatedBuilding ? m_AllocatedBuilding->GetCurrentActionIcon(*this) : "FireIcon.png";
}

// ---- saving ----

void Person::Serialize(Json& object) const {
  object.Set("ID", m_Id);
  object.Set("CharName", m_Name);
  object.Set("AutoNameId", m_AutoNameId);
  object.Set("CharacterAssetID", m_CharacterAssetID);
  object.Set("m_RevealedOnShelterMenu", m_RevealedOnShelterMenu);
  // A missing load is saved as missing keys, which DeSerialize takes as carrying nothing new.
  if (!IsCarryingResource()) return;
  object.Set(SaveGameFormat::GetOptimisedID("ResourceID"), m_CarryingResourceID);
  object.Set(SaveGameFormat::GetOptimisedID("ResourceCount"), m_CarryingResourceAmount);
}

void Person::DeSerialize(const Json& token) {
  m_Id = token["ID"].AsInt(m_Id);
  m_AutoNameId = token["AutoNameId"].AsInt(m_AutoNameId);
  // Must follow the reading of m_AutoNameId, because SetName compares the name with that number.
  SetName(token["CharName"].AsText(m_Name));
  m_CharacterAssetID = token["CharacterAssetID"].AsText(m_CharacterAssetID);
  m_RevealedOnShelterMenu = token["m_RevealedOnShelterMenu"].AsBool(m_RevealedOnShelterMenu);
  const Json &resource = SaveGameFormat::GetProperty(token, "ResourceID"),
             &count = SaveGameFormat::GetProperty(token, "ResourceCount");
  // Both keys are needed. The source key is not saved, so a loaded load has an empty one.
  if (!resource.IsMissing() && !count.IsMissing()) SetCarryingResource(resource.AsText(), count.AsInt());
}
