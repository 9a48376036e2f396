/*
 * Moves the fishing boat between four states: moored, sailing out, drifting at the spot and
 * sailing home. Steps do nothing until the boarding points are computed; after that, each one
 * applies a requested teleport, sails and then rocks the boat. Rocking comes last because it
 * replaces the height and tilt that steering left behind. A villager's index in the crew list
 * selects both the seat and the boarding point. Steering goes from waypoint to waypoint, and
 * straight to the target when no waypoint qualifies.
 */
#include "villagers/fishing/FishingBoat.h"

#include <algorithm>
#include <cmath>

#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/AIVisitMarker.h"
#include "villagers/fishing/FishingSpot.h"

// Positions in the boat's local space, indexed by BoatSeat.
static constexpr Vector3 kSeats[] = {
    {.576f, .13f, .088f}, {-.62f, .13f, -.15f}, {-.303f, .13f, -1.413f}, {.55f, .13f, -1.29f}, {-.25f, .19f, 1.7f}};

Ref<FishingBoat> FishingBoat::s_Instance;
FishingBoat* FishingBoat::GetInstance() { return s_Instance.Get(); }

void FishingBoat::OnStart() {
  // Taken before the boat first sails, since this pose is where it docks, the heading it docks
  // with and the fallback for villagers without a seat.
  m_DefaultPosition = GetObject().GetPosition();
  m_DefaultRotation = GetObject().GetLocalRotation();
  s_Instance = this;
}

// The boarding points lie on the terrain, so they can be computed only when the world is loaded.
void FishingBoat::Init() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  for (const SceneObject* child : GetObject().GetChildren())
    if (child->GetComponent<AIVisitMarker>())
      m_BoardingLocations.push_back(GameWorld::PutOnTerrain(child->GetPosition()));
  // Set even if no child has a marker; boarding lookups then return the mooring. The order of the
  // children decides which seat each point belongs to.
  m_Init = true;
}

// ---- crew ----

void FishingBoat::RegisterCharacter(const Ref<AICharacter>& character) {
  if (FindCrew(character) == m_Characters.size()) m_Characters.push_back(character);
}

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
  // Both tests are needed. In a crew of two, a stranger gets index 2, which is a real seat; a
  // sixth member gets index 5, past the five seats.
  if (seat == m_Characters.size() || seat >= std::size(kSeats)) return m_DefaultPosition;
  return transformPoint(GetObject().GetLocalToWorld(), kSeats[seat]);
}

Vector3 FishingBoat::GetBeachBoardLocation(const Ref<AICharacter>& character) const {
  const size_t seat = FindCrew(character);
  if (seat == m_Characters.size() || seat >= m_BoardingLocations.size()) return m_DefaultPosition;
  return m_BoardingLocations[seat];
}

// Asks everybody who works at the spot, because a villager who celebrates on the way to the boat is not in the crew.
bool FishingBoat::IsCrewOnBoard(const FishingSpot& spot) const {
  const auto& people = GameWorld::GetInstance()->GetPeopleManager().GetAllPeople();
  // An empty crew must be ruled out separately, because the check over people also succeeds when
  // nobody works at the spot. People without a character don't hold the boat back.
  return !m_Characters.empty() && std::ranges::all_of(people, [&](const auto& person) {
    const AICharacter* character = person->GetAICharacter().Get();
    return !character || person->GetAllocatedBuilding() != &spot || character->IsOnboardBoat();
  });
}

// ---- per-frame step ----

void FishingBoat::OnStep() {
  if (!m_Init) {
    Init();
    return;
  }
  const FishingSpot* spot = FishingSpot::GetActiveFishingSpot();
  if (spot && m_ShouldTeleport) {
    m_State = eAtFishingSpot;
    GetObject().SetPosition(spot->GetPosition());
  }
  Sail(spot);
  // A request made before initialisation survives the early return above. Afterwards it lasts for
  // one step and lapses if no spot is active.
  m_ShouldTeleport = false;
  Bob();
}

void FishingBoat::Sail(const FishingSpot* spot) {
  switch (m_State) {
    case eOnShore:
      if (!spot || !IsCrewOnBoard(*spot)) break;
      BeginTrip(eOnWayToSpot);
      for (const auto& waypoint : BoatWaypoint::GetAll())
        if (waypoint && waypoint->IsShoreWaypoint()) m_Waypoint = waypoint;
      // Recorded as used, so that the search can't choose the shore waypoint again on the way out.
      if (m_Waypoint) m_HeadedFor.push_back(m_Waypoint);
      break;
    case eReturningToShore: {
      const Vector3 mooring(m_DefaultPosition.x, 0, m_DefaultPosition.z);
      if (!MoveTowardsPoint(mooring)) break;
      m_State = eOnShore;
      // Arrival is reported within 0.1 units, so this removes the remaining offset.
      GetObject().SetPosition(mooring);
      break;
    }
    case eOnWayToSpot:
      if (!spot) {
        // The job can end while the boat is still sailing out; it then turns round from where it
        // is.
        BeginTrip(eReturningToShore);
      } else if (const Vector3 position = spot->GetPosition(); MoveTowardsPoint({position.x, 0, position.z})) {
        m_State = eAtFishingSpot;
        m_DriftIdleTimer = 1;
        m_DriftTarget = position;
      }
      break;
    case eAtFishingSpot:
      if (spot)
        Drift(*spot);
      else
        BeginTrip(eReturningToShore);
      break;
  }
}

void FishingBoat::BeginTrip(BoatState state) {
  m_State = state;
  // Forgetting the old route lets the way home use the same waypoints as the way out.
  m_Waypoint = {};
  m_HeadedFor.clear();
}

// Drifts slowly from one random point to the next, with a pause at each.
void FishingBoat::Drift(const FishingSpot& spot) {
  SceneObject& boat = GetObject();
  const float delta = Clock::GetDelta(), way = distance(m_DriftTarget, boat.GetPosition());
  if (way < 0.5f) m_DriftIdleTimer -= delta;
  // Slows down on approach: 10 units away it moves at 0.51 units a second, 1 unit away at 0.06.
  // The constant part keeps it from stalling, and the minimum prevents overshooting.
  const float step = std::min(delta * (0.05f * way + 0.01f), way);
  boat.SetPosition(boat.GetPosition() + normalised(m_DriftTarget - boat.GetPosition()) * step);
  if (m_DriftIdleTimer > 0) return;
  // For a grid size of 10, targets lie up to 3 units from the spot along each axis.
  const float reach = 0.3f * spot.GetGridSize().x, x = Random::Range(-reach, reach), z = Random::Range(-reach, reach);
  m_DriftTarget = spot.GetPosition() + Vector3(x, 0, z);
  m_DriftIdleTimer = Random::Range(3.f, 10.f);
}

void FishingBoat::Bob() {
  m_Time += Clock::GetDelta();
  SceneObject& boat = GetObject();
  // Keeps the heading set by steering and replaces the other two angles, which swing by up to 7.5
  // and 3 degrees.
  boat.SetLocalRotation(
      fromEuler(7.5f * std::sin(m_Time), toEuler(boat.GetLocalRotation()).y, 3 * std::sin(2 * m_Time)));
  Vector3 position = boat.GetPosition();
  // The absolute value keeps the height between 0.1 and 0.4.
  position.y = 0.3f * std::abs(std::sin(m_Time)) + 0.1f;
  boat.SetPosition(position);
}

// ---- steering ----

bool FishingBoat::MoveTowardsPoint(Vector3 target) {
  constexpr float kSpeed = 4;  // units a second
  SceneObject& boat = GetObject();
  const Vector3 position = boat.GetPosition();
  const float step = kSpeed * Clock::GetDelta();
  const Vector3 toTarget(target.x - position.x, 0, target.z - position.z);

  Ref<BoatWaypoint> reached;
  // A waypoint counts as reached within one frame's travel, for example 4 * 0.02 = 0.08 units at
  // 50 frames a second. The swap clears the current waypoint but keeps the old one, whose
  // connections are searched next.
  if (m_Waypoint && horizontalDistance(m_Waypoint->GetPosition(), position) <= step) std::swap(reached, m_Waypoint);
  if (!m_Waypoint) {
    m_Waypoint = ChooseWaypoint(reached, target);
    if (m_Waypoint) m_HeadedFor.push_back(m_Waypoint);
  }

  // On the last stretch home the boat turns to its moored heading, three times as fast, instead of
  // facing its direction of travel.
  const bool isDocking = !m_Waypoint && m_State == eReturningToShore;
  const Vector3 next = m_Waypoint ? m_Waypoint->GetPosition() : target;
  // Until it roughly faces the heading, the boat turns on the spot, and arrival isn't reported
  // either.
  if (!RotateTowards(isDocking ? m_DefaultRotation : lookRotation(next - position), isDocking ? 3 : 1)) return false;
  if (distance(toTarget, Vector3(0)) < 0.1f) return true;
  boat.SetPosition(position + normalised(m_Waypoint ? m_Waypoint->GetPosition() - position : toTarget) * step);
  return false;
}

bool FishingBoat::HasHeadedFor(const Ref<BoatWaypoint>& waypoint) const {
  return std::find(m_HeadedFor.begin(), m_HeadedFor.end(), waypoint) != m_HeadedFor.end();
}

// Chooses the connected waypoint nearest to the target, or else the nearest of all, but only one that is nearer than
// the target itself. Null means heading straight for the target.
Ref<BoatWaypoint> FishingBoat::ChooseWaypoint(const Ref<BoatWaypoint>& reached, Vector3 target) const {
  const Vector3 position = GetObject().GetPosition();
  Ref<BoatWaypoint> best;
  // Starting from the boat's own distance to the target rules out detours: 20 units away, a
  // connected waypoint 12 from the target beats one at 15, and one at 25 is refused.
  float nearestDistance = horizontalDistance(target, position);
  const auto consider = [&](const Ref<BoatWaypoint>& waypoint, Vector3 from) {
    const float thisDistance = horizontalDistance(waypoint->GetPosition(), from);
    if (thisDistance >= nearestDistance || HasHeadedFor(waypoint)) return;
    best = waypoint;
    nearestDistance = thisDistance;
  };
  if (reached)
    for (const auto& waypoint : reached->GetConnectingWaypoints()) consider(waypoint, target);
  if (best) return best;
  // These are measured from the boat, not from the target, to find the closest way into the
  // network. On the way home the shore waypoint can be chosen only through a connection.
  for (const auto& waypoint : BoatWaypoint::GetAll())
    if (waypoint && waypoint != reached && !(m_State == eReturningToShore && waypoint->IsShoreWaypoint()))
      consider(waypoint, position);
  return best;
}

bool FishingBoat::RotateTowards(const Quaternion& heading, float speed) {
  SceneObject& boat = GetObject();
  // Turns by a share of the remaining angle, 2% for speed 1 and a frame of 0.02 seconds, so the
  // turn eases out.
  boat.SetLocalRotation(slerp(boat.GetLocalRotation(), heading, speed * Clock::GetDelta()));
  // Compares only the angle about the vertical axis, since rocking keeps changing the other two.
  return std::abs(angleDifference(toEuler(boat.GetLocalRotation()).y, toEuler(heading).y)) < 45;
}
