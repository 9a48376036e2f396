/*
 * Runs the store and the loads of goods around it. Loads on their way are grouped by resource and
 * source building, loads waiting beside the store by resource alone, and a pile is dropped when
 * its last person leaves it. Claiming a pile passes each person's load to the economy, and
 * whatever does not fit stays. The economy's store capacity is refreshed after the level, the
 * state or the loaded data of the building changes.
 */
#include "world/Store.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "engine/base/Random.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "quests/QuestManager.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"

Ref<Store> Store::s_Instance;
float Store::PendingResources::s_LastStorePosition = -150;
float Store::PendingResources::s_Step = 15;

Store* Store::GetInstance() { return s_Instance.Get(); }

// ---- piles ----

// The icons of the piles are spread around the store. Each gets a larger angle than the last one, and each round uses
// another step, so that icons rarely overlap.
Store::PendingResources::PendingResources()
    : m_StorePosition(s_LastStorePosition), m_StorePositionScale(Random::Range(0.9f, 1.2f)) {
  // The pile keeps the angle from before this advance. The step goes from 15 to 7.5, and the next
  // half, 3.75, is below 5 and becomes 25. The first three rounds so begin at -150, -142.5 and
  // -125.
  s_LastStorePosition += s_Step * Random::Range(1.f, 2.f);
  if (s_LastStorePosition <= 150) return;
  s_Step /= 2;
  if (s_Step < 5) s_Step = 25;
  s_LastStorePosition = s_Step - 150;
}

int Store::PendingResources::GetCount() const {
  double count = 0;
  for (const PersonPtr& person : m_People) count += person->GetCarryingResourceAmount();
  return toInt(count);
}

// ---- the building ----

void Store::OnStart() {
  WarnOfAnother(GetInstance(), "Stores");
  s_Instance = this;
  m_ShowLabel = true;
  Building::OnStart();
}

// The overrides below call this after the Building method, so that the economy sees the new state.
void Store::SetStoreCapacity() { Economy::Instance().RefreshStoreCapacity(); }

void Store::OnRemove() {
  Building::OnRemove();
  SetStoreCapacity();
}

void Store::SetLevel(int level) {
  Building::SetLevel(level);
  SetStoreCapacity();
}

bool Store::Harvest() {
  const bool isCollected = Building::Harvest();
  if (isCollected) SetStoreCapacity();
  return isCollected;
}

void Store::DeSerialize(const Json& data) {
  Building::DeSerialize(data);
  SetStoreCapacity();
}

void Store::ShowWhenSelected() {
  if (ShowRepairMenu(false, "StoreHouse")) return;
  // While the quests hide the panel, only a full store opens it.
  if (!QuestManager::Instance().GetElementVisibility(UIElement::eMenu_StoreHouse) && !Economy::Instance().IsStoreFull())
    return;
  MenuLayerHUDStoreHouse::SetMode(MenuLayerHUDStoreHouse::eInventory);
  startPage(Page::StoreHouse, true);
}

// ---- loads on their way to the store ----

static std::string carryKey(const Person& person) {
  // People with the same resource from the same building share a key. An empty key means that
  // there is no load to track.
  return person.IsCarryingResource() && !person.GetCarryingFromBuilding().empty()
             ? person.GetCarryingResourceID() + person.GetCarryingFromBuilding()
             : "";
}

static void removePerson(OrderedMap<Store::PendingPtr>& piles, const std::string& key, const PersonPtr& person) {
  const Store::PendingPtr* pile = piles.Find(key);
  if (!pile) return;
  std::erase((*pile)->m_People, person);
  if ((*pile)->m_People.empty()) piles.Remove(key);
}

Store::PendingPtr Store::AddToCarryingResource(const PersonPtr& person) {
  const std::string key = person ? carryKey(*person) : "";
  if (key.empty()) return nullptr;
  PendingPtr& pile = m_CarryingResources[key];
  if (!pile) {
    pile = std::make_shared<PendingResources>();
    pile->m_ID = key;
    pile->m_Resource = person->GetCarryingResourceID();
    if (person->GetAICharacter()) pile->m_Position = person->GetAICharacter()->GetObject().GetPosition();
  }
  // The list is not searched first, so add a person once; GetCount would count a second entry as
  // another load.
  pile->m_People.push_back(person);
  return pile;
}

void Store::RemoveFromCarryingResource(const PersonPtr& person) {
  // The key is made from the current load, so call this while the person still carries it. The
  // overload below needs only the pile.
  if (person) removePerson(m_CarryingResources, carryKey(*person), person);
}

void Store::RemoveFromCarryingResource(const PendingPtr& pile, const PersonPtr& person) {
  if (!pile || !person) return;
  std::erase(pile->m_People, person);
  // Copied, because removing the entry may destroy the pile that holds the ID.
  if (pile->m_People.empty()) m_CarryingResources.Remove(std::string(pile->m_ID));
}

// ---- piles beside the store ----

static std::string readyNotice(const std::string& resource) {
  // Alerts are removed by their text, so adding and removing must build the same one.
  return phraseWith("Alert_ResourceReady", {phrase(resource, resource)});
}

Store::PendingPtr Store::AddToPendingResource(const PersonPtr& person) {
  if (!person || !person->IsCarryingResource()) return nullptr;
  const std::string resource = person->GetCarryingResourceID();
  if (!m_PendingResources.Has(resource)) {
    auto pile = std::make_shared<PendingResources>();
    pile->m_ID = pile->m_Resource = resource;
    // Found before the pile is inserted, since the number of piles decides where the search
    // begins.
    pile->m_Position = GetPendingResourceLocation(0, false);
    m_PendingResources[resource] = std::move(pile);
    GameAlertManager::Instance().AddAlert(GetDatabaseID(), readyNotice(resource), &GetObject());
  }
  const PendingPtr pile = *m_PendingResources.Find(resource);
  pile->m_People.push_back(person);
  return pile;
}

bool Store::IsPending(const PersonPtr& person) const {
  const PendingPtr pile = m_PendingResources.Get(person->GetCarryingResourceID());
  return pile && IsAmong(pile->m_People, *person);
}

void Store::RemoveFromPendingResources(const PersonPtr& person) {
  if (!person || !person->IsCarryingResource()) return;
  removePerson(m_PendingResources, person->GetCarryingResourceID(), person);
  RemoveOutdatedNotice(person->GetCarryingResourceID());
}

// The HUD shows one notice at a time. Without this, it would still announce a load that was collected long before.
void Store::RemoveOutdatedNotice(const std::string& resource) {
  if (!m_PendingResources.Has(resource))
    GameAlertManager::Instance().RemoveAlert(GetDatabaseID(), readyNotice(resource), &GetObject());
}

// Pile positions around the store, as fractions of its half size, in the order in which they are used.
static constexpr std::pair<float, float> kPilePositions[] = {
    {1, 0},    {-1, 0},     {0, 1},    {0, -1},    {1, 1},    {1, -1},    {-1, 1},    {-1, -1},
    {0.5f, 1}, {-0.5f, -1}, {0, 1.5f}, {0, -1.5f}, {1, 0.5f}, {1, -0.5f}, {-1, 0.5f}, {-1, -0.5f}};

Vector3 Store::GetPendingResourceLocation(int offset, bool allowOverlap) const {
  constexpr int kCount = int(std::size(kPilePositions)), kRandomPositions = 14;
  const auto getPosition = [this](int index) {
    const auto [x, z] = kPilePositions[index];
    return GetPosition() + Vector3(x * GetGridSize().x / 2, 0, z * GetGridSize().y / 2);
  };
  const auto isTaken = [this](Vector3 position) {
    return std::any_of(m_PendingResources.begin(), m_PendingResources.end(),
                       [&](const auto& entry) { return distance(entry.second->m_Position, position) < 1e-5f; });
  };
  // The count of piles is only a starting point. If piles are at 0, 1 and 2 and the first is
  // collected, the count is 2, place 2 is still taken, and with an offset of 0 the new pile goes
  // to 3.
  if (!allowOverlap)
    for (int index = int(m_PendingResources.Size()) + offset; index < kCount; index++)
      if (const Vector3 position = getPosition(index); !isTaken(position)) return position;
  // Reached when overlap is allowed or the list is used up; the place may already be taken.
  return getPosition(Random::Range(0, kRandomPositions));
}

// ---- collecting ----

// Loads that do not fit into the store stay in the pile.
static void claim(OrderedMap<Store::PendingPtr>& piles, const std::string& id) {
  const Store::PendingPtr* found = piles.Find(id);
  if (!found) return;
  // Keeps the pile alive after its entry is removed.
  const Store::PendingPtr pile = *found;
  const std::string key = id;  // `id` may belong to the pile, which is removed below
  // A copy, because the loop erases from the pile's own list.
  const People people = pile->m_People;
  for (auto person = people.rbegin(); person != people.rend(); ++person) {
    Economy::Instance().CollectResourceFromPerson(**person);
    if (!(*person)->IsCarryingResource()) std::erase(pile->m_People, *person);
  }
  if (pile->m_People.empty()) piles.Remove(key);
}

void Store::ClaimCarryingResources(const std::string& id) { claim(m_CarryingResources, id); }

void Store::ClaimPendingResources(const std::string& id) {
  const PendingPtr pile = m_PendingResources.Get(id);
  // An ID that names no waiting pile is tried as the key of a load on its way.
  if (!pile) return ClaimCarryingResources(id);
  claim(m_PendingResources, id);
  // The pile is still held here, so its resource can be read even if its entry is gone. The notice
  // stays while a part of the pile is left.
  RemoveOutdatedNotice(pile->m_Resource);
}
