/*
 * Each step first looks for a reason to leave, in the order tutorial, workplace, carried load; a
 * request only takes effect at the machine's next step. Without a reason, the villager alternates
 * between a walk and a pause. m_HasTargetPos ties these together: it stays set during the walk and
 * the pause after it, and clearing it makes the next step choose a new destination. Entering the
 * state starts with a short pause on the spot, and a move of the camp fire shortens the current
 * one.
 */
#include "villagers/states/CharacterStateIdle.h"

#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "quests/QuestManager.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/states/CharacterStateAtBuilding.h"
#include "villagers/states/CharacterStateGoFishing.h"
#include "villagers/states/CharacterStateReturnResourceToStore.h"
#include "villagers/states/CharacterStateTutorial.h"
#include "world/CampFire.h"

void CharacterStateIdle::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  EventManager::Instance().RegisterForEvent({this, &CharacterStateIdle::OnCampFireMove},
                                            GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
  m_IdleLoop.Begin();
  m_IdleMovementCount = 0;
  m_IdleMovesUntilTutorialHint = Random::Range(1, 4);
  m_IdleTimer = Random::Range(0.5f, 5.f);
  m_HasTargetPos = true;  // its current position
}

void CharacterStateIdle::OnExit() {
  EventManager::Instance().DeRegisterForEvent({this, &CharacterStateIdle::OnCampFireMove},
                                              GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
}

void CharacterStateIdle::OnCampFireMove() {
  // Without a target the next step chooses a destination anyway, so there is no pause to shorten.
  if (m_HasTargetPos) m_IdleTimer = Random::Range(0.f, 3.f);
}

void CharacterStateIdle::Process() {
  const auto& person = m_Character->GetPerson();
  // The checks below need the person's data, so a character without one can only wander.
  if (!person)
    ProcessIdleBehaviour();
  else if (!QuestManager::Instance().IsTutorialQuestComplete("TutorialBuildMenu"))
    m_StateMachine->ChangeState<CharacterStateTutorial>();
  else if (dynamic_cast<const FishingSpot*>(person->GetAllocatedBuilding().Get()))
    m_StateMachine->ChangeState<CharacterStateGoFishing>();
  else if (person->GetAllocatedBuilding())
    m_StateMachine->ChangeState<CharacterStateAtBuilding>();
  else if (person->IsCarryingResource())
    m_StateMachine->ChangeState<CharacterStateReturnResourceToStore>();
  else
    ProcessIdleBehaviour();
}

void CharacterStateIdle::ProcessIdleBehaviour() {
  if (followPointer(*m_Character)) m_HasTargetPos = true;
  // The tutorial visit is tried first; it sets m_HasTargetPos itself when it succeeds, so the two
  // never both give a destination.
  if (!m_HasTargetPos && !VisitTutorialBuilding()) ChooseDestination();
  if (m_Character->IsTravelling()) return;

  if (const CampFire* fire = CampFire::GetInstance()) m_Character->LookAt(fire->GetPosition());
  m_IdleTimer -= Clock::GetDelta();
  if (m_IdleTimer >= 0) return;
  // Drawn before the next walk, but it counts down only after that walk has ended.
  m_IdleTimer = Random::Range(10.f, 45.f);
  m_HasTargetPos = false;
}

// Becomes possible after a few walks, and more likely with each of them.
bool CharacterStateIdle::VisitTutorialBuilding() {
  if (m_IdleMovementCount <= m_IdleMovesUntilTutorialHint) return false;
  // With a limit of 2, the first try comes after 3 walks and needs a draw above 35; after 10 walks
  // any draw above 0 is enough.
  if (Random::Range(0, 100) + 5 * m_IdleMovementCount <= 50) return false;
  const std::string focus = QuestManager::Instance().GetQuestBuildingFocusId();
  GameWorld* world = GameWorld::GetInstance();
  Building* building = focus.empty() || !world ? nullptr : world->FindBuildingByID(focus);
  if (!building) return false;
  m_Character->VisitBuilding(*building);
  m_IdleMovementCount = 0;
  m_IdleTimer = Random::Range(0.5f, 3.f);
  m_HasTargetPos = true;
  return true;
}

void CharacterStateIdle::ChooseDestination() {
  // Set even when no point is found, so the villager waits out another pause instead of searching
  // again at each step.
  m_HasTargetPos = true;
  if (CampFire* fire = CampFire::GetInstance())
    m_Character->VisitBuilding(*fire);
  else if (const auto point = pickVisiblePoint())
    m_Character->MoveToLocation(*point);
  else
    return;
  m_IdleMovementCount++;
}
