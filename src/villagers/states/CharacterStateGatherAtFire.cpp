#include "villagers/states/CharacterStateGatherAtFire.h"

#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/states/CharacterStateIdle.h"
#include "world/CampFire.h"

void CharacterStateGatherAtFire::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  EventManager::Instance().RegisterForEvent({this, &CharacterStateGatherAtFire::OnCampFireMove},
                                            GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
  m_IdleTimer = Random::Range(10.f, 45.f);
  m_HasTargetPos = false;
}

void CharacterStateGatherAtFire::OnExit() {
  EventManager::Instance().DeRegisterForEvent({this, &CharacterStateGatherAtFire::OnCampFireMove},
                                              GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
}

void CharacterStateGatherAtFire::OnCampFireMove() {
  if (m_HasTargetPos) m_IdleTimer = Random::Range(0.f, 3.f);
}

void CharacterStateGatherAtFire::Process() {
  CampFire* fire = CampFire::GetInstance();
  if (!fire || !fire->IsGatherAtFireEnabled()) {
    m_StateMachine->ChangeState<CharacterStateIdle>();
    return;
  }
  if (!m_HasTargetPos) {
    m_Character->VisitBuilding(*fire);
    m_HasTargetPos = true;
  }
  if (m_Character->IsTravelling()) return;

  m_Character->LookAt(fire->GetPosition());
  m_IdleTimer -= Clock::GetDelta();
  if (m_IdleTimer >= 0) return;
  m_IdleTimer = Random::Range(10.f, 45.f);
  m_HasTargetPos = false;
}
