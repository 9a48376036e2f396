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
  Vector3 place(0);
  if (m_ParentBuilding)
    place = m_ParentBuilding->GetAnimalAIPos();
  else
    place = Vector3(Random::Range(10.f, 25.f), 0, Random::Range(-5.f, 20.f));
  if (const GameWorld* world = GameWorld::GetInstance()) place.y = world->GetTerrainHeight(place.x, place.z);
  if (Vector3 nearest; !m_ParentBuilding && NavMesh::FindNearest(place, 100, NavMesh::kAnywhere, nearest))
    place = nearest;
  GetObject().SetPosition(place);
  m_TargetPosition = place;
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
