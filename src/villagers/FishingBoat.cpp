/*
 * Gives the crew of the boat their seats and boarding places. A character's index in m_Characters
 * is its seat number and also selects its place on the beach. OnStart makes the boat reachable
 * through GetInstance, while the boarding places wait until the world is loaded, because they need
 * the terrain height.
 */
#include "villagers/FishingBoat.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "engine/objects/SceneObject.h"
#include "villagers/AICharacter.h"
#include "villagers/AIVisitMarker.h"

// In the boat's own space, by seat.
static constexpr Vector3 kSeats[] = {
    {.576f, .13f, .088f}, {-.62f, .13f, -.15f}, {-.303f, .13f, -1.413f}, {.55f, .13f, -1.29f}, {-.25f, .19f, 1.7f}};

Ref<FishingBoat> FishingBoat::s_Instance;
FishingBoat* FishingBoat::GetInstance() { return s_Instance.Get(); }

void FishingBoat::OnStart() {
  m_DefaultPosition = GetObject().GetPosition();
  s_Instance = this;
}

void FishingBoat::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!m_Init && world && world->IsFullyLoaded()) Init();
}

void FishingBoat::Init() {
  for (const AIVisitMarker* marker : GetObject().GetComponentsInTree<AIVisitMarker>()) {
    Vector3 place = marker->GetObject().GetPosition();
    // The markers supply x and z, the terrain the height. Their order in the object tree decides
    // which seat a place belongs to.
    place.y = GameWorld::GetInstance()->GetTerrainHeight(place.x, place.z);
    m_BoardingLocations.push_back(place);
  }
  m_Init = true;
}

void FishingBoat::RegisterCharacter(const Ref<AICharacter>& character) {
  // Registering twice must not give one character two seats.
  if (FindCrew(character) == m_Characters.size()) m_Characters.push_back(character);
}

// Those behind move up: when A leaves A, B, C, then C goes from seat 2 to seat 1.
void FishingBoat::RemoveCharacter(const Ref<AICharacter>& character) { std::erase(m_Characters, character); }

size_t FishingBoat::FindCrew(const Ref<AICharacter>& character) const {
  return size_t(std::find(m_Characters.begin(), m_Characters.end(), character) - m_Characters.begin());
}

FishingBoat::BoatSeat FishingBoat::GetSeatID(const Ref<AICharacter>& character) const {
  const size_t seat = FindCrew(character);
  return seat < m_Characters.size() ? BoatSeat(seat) : eBow;
}

Vector3 FishingBoat::GetSeatLocation(const Ref<AICharacter>& character) const {
  const size_t seat = FindCrew(character);
  // The first test is needed for a stranger, whose index can look like a seat: with two on board
  // it is 2, a valid entry of kSeats. The second catches a sixth member, index 5.
  if (seat == m_Characters.size() || seat >= std::size(kSeats)) return m_DefaultPosition;
  // Computed on each call, so the seat follows the boat as it moves and turns.
  return transformPoint(GetObject().GetLocalToWorld(), kSeats[seat]);
}

Vector3 FishingBoat::GetBeachBoardLocation(const Ref<AICharacter>& character) const {
  const size_t seat = FindCrew(character);
  // Until Init has run the list is empty, and the whole crew gets the default position.
  if (seat == m_Characters.size() || seat >= m_BoardingLocations.size()) return m_DefaultPosition;
  return m_BoardingLocations[seat];
}
