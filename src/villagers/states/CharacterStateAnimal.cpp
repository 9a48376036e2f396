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
  const Building* home = m_Character->GetParentBuilding().Get();
  if (home)
    ComeHome(*home);
  else if (followPointer(*m_Character))
    m_HasTargetPos = true;
  if (!m_HasTargetPos) ChoosePlace(home);
  if (m_Character->IsTravelling()) return;

  m_IdleTimer -= Clock::GetDelta();
  if (m_IdleTimer >= 0) return;
  m_IdleTimer = Random::Range(5.f, 30.f);
  m_HasTargetPos = false;
}

// Its building may have been moved.
void CharacterStateAnimal::ComeHome(const Building& home) {
  constexpr float kLeash = 2;
  const Vector3 middle = home.GetPosition();
  if (distance(middle, m_Character->GetPosition()) <= kLeash) return;
  m_Character->GetObject().SetPosition(middle);
  m_Character->MoveToLocation(middle);
  m_HasTargetPos = false;
}

void CharacterStateAnimal::ChoosePlace(const Building* home) {
  m_HasTargetPos = true;
  std::optional<Vector3> place;
  if (home) {
    place = home->GetAnimalAIPos();
    if (const GameWorld* world = GameWorld::GetInstance()) place->y = world->GetTerrainHeight(place->x, place->z);
  } else {
    place = pickPlaceInView();
  }
  if (place) m_Character->MoveToLocation(*place);
}
