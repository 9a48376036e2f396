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
  if (owner)
    ReturnToOwner(*owner);
  else if (followPointer(*m_Character))
    m_HasTargetPos = true;
  if (!m_HasTargetPos) ChooseDestination(owner);
  if (m_Character->IsTravelling()) return;

  m_IdleTimer -= Clock::GetDelta();
  if (m_IdleTimer >= 0) return;
  m_IdleTimer = Random::Range(5.f, 30.f);
  m_HasTargetPos = false;
}

// Puts the animal back when its building has been moved away from it.
void CharacterStateAnimal::ReturnToOwner(const Building& owner) {
  constexpr float kGreatestDistance = 2;
  const Vector3 middle = owner.GetPosition();
  if (distance(middle, m_Character->GetPosition()) <= kGreatestDistance) return;
  m_Character->GetObject().SetPosition(middle);
  m_Character->MoveToLocation(middle);
  m_HasTargetPos = false;
}

void CharacterStateAnimal::ChooseDestination(const Building* owner) {
  m_HasTargetPos = true;
  if (owner)
    m_Character->MoveToFreeLocation([&] { return GameWorld::PutOnTerrain(owner->GetAnimalAIPos(*m_Character)); });
  else if (const auto point = pickVisiblePoint())
    m_Character->MoveToLocation(*point);
}
