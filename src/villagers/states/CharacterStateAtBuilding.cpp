#include "villagers/states/CharacterStateAtBuilding.h"

#include <algorithm>

#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "villagers/characters/AICharacter.h"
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
  if (!person->GetAllocatedBuilding()) {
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
  m_Building = m_Character->GetPerson()->GetAllocatedBuilding();
  constexpr int kAttempts = 12;
  m_Character->MoveToLocation(m_Building->GetLocationForAIToVisit());
  for (int attempt = 1; attempt < kAttempts && IsTargetTakenByCrew(); attempt++)
    m_Character->MoveToLocation(m_Building->GetLocationForAIToVisit());
  m_HasTargetPos = true;
}

bool CharacterStateAtBuilding::IsTargetTakenByCrew() const {
  constexpr float kElbowRoom = .45f;
  return std::ranges::any_of(GameWorld::GetInstance()->GetPeopleManager().GetAllPeople(), [&](const auto& person) {
    const AICharacter* other = person->GetAICharacter().Get();
    return other && other != m_Character && person->GetAllocatedBuilding() == m_Building &&
           distance(other->GetTargetPosition(), m_Character->GetTargetPosition()) < kElbowRoom;
  });
}

void CharacterStateAtBuilding::SetLookAt() {
  const Vector3 place = m_Building->GetPosition(), own = m_Character->GetPosition();
  const bool isAtSea = dynamic_cast<const FishingSpot*>(m_Building.Get());
  m_Character->LookAt(isAtSea ? own + own - place : place);
}

void CharacterStateAtBuilding::OnBuildingMoved(const EventData& data) {
  const auto& person = m_Character->GetPerson();
  const auto* moved = eventObject<Building>(data);
  if (moved && person && person->GetAllocatedBuilding() == moved) MoveToBuilding();
}

void CharacterStateAtBuilding::OnReturnFromIdle() {
  if (m_HasTargetPos) m_Character->TeleportToTargetLocation();
}
