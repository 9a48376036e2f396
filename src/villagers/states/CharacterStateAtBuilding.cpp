#include "villagers/states/CharacterStateAtBuilding.h"

#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/states/CharacterStateIdle.h"

void CharacterStateAtBuilding::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  EventManager::Instance().RegisterForEvent({this, &CharacterStateAtBuilding::OnBuildingMoved},
                                            GameEvents::GAME_EVENT_BUILDING_MOVED);
  m_HasTargetPos = false;
}

void CharacterStateAtBuilding::OnExit() {
  EventManager::Instance().DeRegisterForEvent({this, &CharacterStateAtBuilding::OnBuildingMoved},
                                              GameEvents::GAME_EVENT_BUILDING_MOVED);
}

void CharacterStateAtBuilding::Process() {
  const auto& person = m_Character->GetPerson();
  if (!person) return;
  const Building* work = person->GetAllocatedBuilding().Get();
  if (!work || dynamic_cast<const FishingSpot*>(work)) {  // the idle state sends fishers to the boat
    m_StateMachine->ChangeState<CharacterStateIdle>();
    return;
  }
  if (!m_HasTargetPos) MoveToBuilding();
  if (m_Character->IsTravelling()) return;

  if (m_Building) SetLookAt();
  m_Timer -= Clock::GetDelta();
  if (m_Timer >= 0) return;
  m_Timer = Random::Range(10.f, 45.f);
  m_HasTargetPos = false;
}

void CharacterStateAtBuilding::MoveToBuilding() {
  const auto& person = m_Character->GetPerson();
  m_Building = person->GetAllocatedBuilding();
  // The boat house takes in only those who stand at its door, so the crew of an expedition may not wait beside it.
  if (dynamic_cast<const BoatHouse*>(m_Building.Get()) && BoatHouse::IsGoingToSea(*person))
    m_Character->MoveToLocation(BoatHouse::s_DoorPosition);
  else
    m_Character->VisitBuilding(*m_Building);
  m_HasTargetPos = true;
}

void CharacterStateAtBuilding::SetLookAt() { m_Character->LookAt(m_Building->GetPosition()); }

void CharacterStateAtBuilding::OnBuildingMoved(const EventData& data) {
  const auto& person = m_Character->GetPerson();
  const auto* moved = eventObject<Building>(data);
  if (moved && person && person->GetAllocatedBuilding() == moved) MoveToBuilding();
}

void CharacterStateAtBuilding::OnReturnFromIdle() {
  if (m_HasTargetPos) m_Character->TeleportToTargetLocation();
}
