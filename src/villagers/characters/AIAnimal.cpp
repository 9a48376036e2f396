#include "villagers/characters/AIAnimal.h"

#include "core/shell/GameWorld.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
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
  Vector3 position(0);
  if (m_ParentBuilding)
    position = m_ParentBuilding->GetAnimalAIPos();
  else
    position = Vector3(Random::Range(10.f, 25.f), 0, Random::Range(-5.f, 20.f));
  position = GameWorld::PutOnTerrain(position);
  if (Vector3 nearest; !m_ParentBuilding && NavMesh::FindNearest(position, 100, NavMesh::kAnywhere, nearest))
    position = nearest;
  GetObject().SetPosition(position);
  m_TargetPosition = position;
  StepStates();
  m_Initialised = true;
}

void AIAnimal::RefreshAnimations() {
  if (m_Travelling) {
    if (HasArrived() || NavMeshDone())
      StopTravelling(AnimationMappings::Idle);
    else if (GetDistanceToDesiredLocaiton() > 4)
      StepWalk(AnimationMappings::Run, AnimationMappings::Idle, m_RunSpeed);
    else
      StepWalk(AnimationMappings::Walk, AnimationMappings::Idle, m_WalkSpeed);
    if (m_Travelling) return;
  }
  StandAtTarget();
  PlayIdleAnimation(AnimationMappings::Idle);
}
