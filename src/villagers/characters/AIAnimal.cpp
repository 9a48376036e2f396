/*
 * Steps an animal through its states and chooses between running, walking and standing. Unlike a
 * villager it has no person, so its step neither checks for one nor joins celebrations and
 * gatherings. The first step creates the state machine and places the animal; later ones run the
 * current state.
 */
#include "villagers/characters/AIAnimal.h"

#include "core/shell/GameWorld.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"
#include "villagers/states/CharacterStateAnimal.h"
#include "world/Building.h"

void AIAnimal::OnStep() {
  if (NeedsNewModel()) RefreshAssets();
  if (m_Initialised)
    StepStates();
  else
    Initialise();
}

void AIAnimal::Initialise() {
  m_StateMachine = std::make_unique<CharacterStateMachine>(*this);
  m_StateMachine->ChangeState<CharacterStateAnimal>();
  m_TargetPosition = FindFreeLocation([this] {
    if (m_ParentBuilding) return GameWorld::PutOnTerrain(m_ParentBuilding->GetAnimalAIPos(*this));
    const float x = Random::Range(10.f, 25.f), z = Random::Range(-5.f, 20.f);
    return GameWorld::PutOnTerrain({x, 0, z});
  });
  GetObject().SetPosition(m_TargetPosition);
  StepStates();
  m_Initialised = true;
}

void AIAnimal::RefreshAnimations() {
  if (m_Travelling) {
    if (IsWalkOver())
      StopTravelling(AnimationMappings::Idle);
    else if (GetDistanceToDesiredLocaiton() > 4)
      StepWalk(AnimationMappings::Run, AnimationMappings::Idle, m_RunSpeed);
    else
      StepWalk(AnimationMappings::Walk, AnimationMappings::Idle, m_WalkSpeed);
    // If the walk has ended just now, go on and stand in this same step.
    if (m_Travelling) return;
  }
  StandAtTarget();
  PlayIdleAnimation(AnimationMappings::Idle);
}
