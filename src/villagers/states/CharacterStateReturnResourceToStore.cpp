/*
 * Brings a villager's load to the store, or to the camp fire when there is no store. Process moves
 * through the substates: a trip starts, arrival delivers the load, and then the villager stands by
 * until the load is gone, which leads to the idle state. On the way it shares a carrying pile with
 * other carriers, and on delivery it passes from that pile to a pending one. A move of the goal
 * sends it back to the start of the trip.
 */
#include "villagers/states/CharacterStateReturnResourceToStore.h"

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "engine/base/Random.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/states/CharacterStateIdle.h"
#include "world/CampFire.h"

using State = CharacterStateReturnResourceToStore;

void State::OnEnter(AICharacter& character) {
  CharacterStateAtBuilding::OnEnter(character);
  EventManager::Instance().RegisterForEvent({this, &State::OnBuildingMoved}, GameEvents::GAME_EVENT_BUILDING_MOVED);
  m_Substate = eInit;
}

void State::OnExit() {
  EventManager::Instance().DeRegisterForEvent({this, &State::OnBuildingMoved}, GameEvents::GAME_EVENT_BUILDING_MOVED);
  CharacterStateAtBuilding::OnExit();
}

void State::Process() {
  const auto& person = m_Character->GetPerson();
  if (!person) return;
  // The last load may have been collected and replaced by a new one since the last step; the new one starts a new trip.
  if (m_Substate == eWaitingForCollection && person->IsCarryingResource())
    if (const Store* store = Store::GetInstance(); store && !store->IsPending(person)) m_Substate = eInit;
  if (m_Substate == eInit)
    StartTrip();
  else if (m_Substate == eTraveling && HasArrived())
    Deliver();
  // This is only a request, so the rest of the step still runs in this state.
  if (!person->IsCarryingResource()) m_StateMachine->ChangeState<CharacterStateIdle>();
  UpdateMovingPile();
}

void State::StartTrip() {
  // After an interruption, such as a celebration, the villager may still be listed in a pile.
  LeavePiles();
  m_Substate = eTraveling;
  Store* store = Store::GetInstance();
  Building* goal = store ? static_cast<Building*>(store) : CampFire::GetInstance();
  if (!goal) {
    // Nowhere to go: the villager waits where it is, and Process starts a trip once a store
    // exists.
    m_Substate = eWaitingForCollection;
    return;
  }
  m_Character->MoveToLocation(GameWorld::PutOnTerrain(goal->GetLocationForAIToVisit()));
  const auto& person = m_Character->GetPerson();
  // A load without a source building joins no pile, so m_CarryingResorces may stay null for the
  // whole trip.
  if (store && !person->GetCarryingFromBuilding().empty()) m_CarryingResorces = store->AddToCarryingResource(person);
}

// Standing still counts as arrival. Near the store the walk need not be finished: with a grid
// width of 3, any horizontal distance below 3 will do.
bool State::HasArrived() const {
  if (!m_Character->IsTravelling()) return true;
  const Store* store = Store::GetInstance();
  return store && horizontalDistance(store->GetPosition(), m_Character->GetPosition()) < store->GetGridSize().x;
}

void State::Deliver() {
  m_Substate = eWaitingForCollection;
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_HARVEST_RETURNED);
  const auto& person = m_Character->GetPerson();
  Store* store = Store::GetInstance();
  if (!store) {
    Kiv::Debug::LogWarning("No Store - Just try to claim resources anyway ");
    Economy::Instance().CollectResourceFromPerson(*person);
    return;
  }
  // Leaves the carrying pile before joining a pending one, so the villager is not listed in both.
  store->RemoveFromCarryingResource(m_CarryingResorces, person);
  m_CarryingResorces = nullptr;
  const Store::PendingPtr pile = store->AddToPendingResource(person);
  if (!pile) return;
  // The substate is already waiting, so this short walk is not taken for another trip. Each call
  // draws a new point, up to one unit from the pile on x and z.
  m_Character->MoveToFreeLocation([&] {
    const float x = Random::Range(-1.f, 1.f), z = Random::Range(-1.f, 1.f);
    return pile->m_Position + Vector3(x, 0, z);
  });
}

void State::LeavePiles() {
  if (Store* store = Store::GetInstance()) {
    store->RemoveFromPendingResources(m_Character->GetPerson());
    store->RemoveFromCarryingResource(m_CarryingResorces, m_Character->GetPerson());
  }
  m_CarryingResorces = nullptr;
}

// The first carrier keeps the pile at the centre of all its carriers.
void State::UpdateMovingPile() {
  if (!m_CarryingResorces || m_CarryingResorces->m_People.empty()) return;
  const auto& people = m_CarryingResorces->m_People;
  // Only one carrier does the work, so the shared position is computed once and not by each of
  // them.
  if (people.front()->GetAICharacter() != m_Character) return;
  Vector3 sum(0);
  int count = 0;
  // Carriers without a character are left out of the average. The count cannot be zero, because
  // the first carrier is this character. Two carriers at x 2 and 6 put the pile at x 4.
  for (const auto& person : people)
    if (const AICharacter* carrier = person->GetAICharacter().Get()) {
      sum += carrier->GetPosition();
      count++;
    }
  m_CarryingResorces->m_Position = sum / float(count);
}

// Only the current goal matters: the camp fire counts just while there is no store. Going back to
// eInit makes the next step walk to the new place, even for a villager that had already delivered.
void State::OnBuildingMoved(const EventData& data) {
  const auto* moved = eventObject<Building>(data);
  if (!moved) return;
  if (const Store* store = Store::GetInstance()) {
    if (moved != store) return;
    m_Substate = eInit;
    LeavePiles();
  } else if (moved == CampFire::GetInstance()) {
    m_Substate = eInit;
  }
}

void State::OnReturnFromIdle() {
  CharacterStateAtBuilding::OnReturnFromIdle();
  // Starts the trip first, so that there is a target to teleport to.
  if (m_Substate == eInit) Process();
  m_Character->TeleportToTargetLocation();
}

AnimationMappings::AnimationID State::GetIdleAnimation() {
  const auto& person = m_Character->GetPerson();
  return AnimationMappings::GetIdleAnimationForResource(person ? person->GetCarryingResourceID() : "");
}
