#include "villagers/states/CharacterStateAnimal.h"

#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

void CharacterStateAnimal::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  m_IdleLoop.Begin();
  m_IdleTimer = Random::Range(5.f, 30.f);
  m_HasTargetPos = false;
}

void CharacterStateAnimal::Process() {
  const Building* owner = m_Character->GetParentBuilding().Get();
  if (!owner && followPointer(*m_Character)) m_HasTargetPos = true;
  if (!m_HasTargetPos) ChooseDestination(owner);
  if (m_Character->IsTravelling()) return;

  m_IdleTimer -= Clock::GetDelta();
  if (m_IdleTimer >= 0) return;
  m_IdleTimer = Random::Range(5.f, 30.f);
  m_HasTargetPos = false;
}

// While a pen is being built, its animals stay beside it: the building site covers all positions inside.
void CharacterStateAnimal::ChooseDestination(const Building* owner) {
  m_HasTargetPos = true;
  if (owner)
    m_Character->MoveToFreeLocation([&] { return GameWorld::PutOnTerrain(owner->GetAnimalAIPos(*m_Character)); });
  else if (const auto point = pickVisiblePoint())
    m_Character->MoveToLocation(*point);
}
