// How characters walk and turn, and which animation they play meanwhile.
#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/CameraController.h"
#include "presentation/characters/SkinnedCharacterAnimation.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/AIManager.h"
#include "villagers/states/CharacterStateMachine.h"
#include "world/Building.h"

// ---- destinations ----

static Vector3 nearestOnMesh(Vector3 location) {
  Vector3 nearest;
  return NavMesh::FindNearest(location, 100, NavMesh::kAnywhere, nearest) ? nearest : location;
}

static bool isOnMesh(Vector3 position) {
  constexpr float kTolerance = .01f;
  return horizontalDistance(nearestOnMesh(position), position) < kTolerance;
}

void AICharacter::MoveToLocation(Vector3 location) {
  if (!m_NavMeshAgent) return;
  Kiv::Debug::Log("nav-mesh: moving");
  m_TargetPosition = nearestOnMesh(location);
  m_NavMeshAgent->SetEnabled(true);
  // Work must not stop because the player has enclosed it with fences or houses, and animals must find back into their
  // pens. Only animals that roam the island stop at obstacles.
  m_NavMeshAgent->m_CrossesObstacles = m_Person || m_ParentBuilding;
  m_NavMeshAgent->SetDestination(m_TargetPosition);
  m_PreviousFramePos = GetPosition();
  m_Travelling = true;
}

Vector3 AICharacter::FindFreeLocation(const std::function<Vector3()>& pick, const Building* beside) const {
  constexpr int kTries = 60;
  const auto isFree = [&](Vector3 location) {
    return (!beside || beside->IsWithinReach(location)) && !IsTakenByAnother(location);
  };
  Vector3 location = nearestOnMesh(pick());
  for (int tries = 1; tries < kTries && !isFree(location); tries++) location = nearestOnMesh(pick());
  return location;
}

Vector3 AICharacter::FindVisitPoint(Building& building) const {
  constexpr int kTriesAtPoints = 12;
  const auto pick = [&, tries = 0, spread = .7f]() mutable {
    const Vector3 point = building.GetLocationForAIToVisit();
    if (tries++ < kTriesAtPoints) return point;
    // All points seem to be taken, or covered by a neighbouring building, so the villager stands beside one.
    spread += .05f;
    const float x = Random::Range(-spread, spread), z = Random::Range(-spread, spread);
    return point + Vector3(x, 0, z);
  };
  return FindFreeLocation(pick, &building);
}

bool AICharacter::IsTakenByAnother(Vector3 location) const {
  constexpr float kMinDistance = .45f;
  const auto isNear = [&](Vector3 other) { return horizontalDistance(other, location) < kMinDistance; };
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return false;
  return std::ranges::any_of(world->GetAIManager().GetAllCharacters(), [&](const Ref<AICharacter>& character) {
    const AICharacter* other = character.Get();
    if (!other || other == this || other->m_InsideBuilding || !other->m_NavMeshAgent) return false;
    // A walk ends short of its destination, which stays reserved for the next time that the character moves.
    return isNear(other->m_TargetPosition) || isNear(other->m_NavMeshAgent->GetDestination());
  });
}

void AICharacter::TeleportToLocation(Vector3 location) {
  if (!m_NavMeshAgent) return;
  m_TargetPosition = nearestOnMesh(location);
  m_NavMeshAgent->Warp(m_TargetPosition);
}

void AICharacter::CancelMovement() {
  if (m_Travelling) {
    TeleportToLocation(GetPosition());  // out of a fence that it was crossing
    m_AnimationIsReplaceable = true;
  }
  m_TargetPosition = GetPosition();
  m_Travelling = false;
  if (m_NavMeshAgent) m_NavMeshAgent->SetEnabled(false);
}

float AICharacter::GetDistanceToDesiredLocaiton() const { return horizontalDistance(GetPosition(), m_TargetPosition); }

// When the destination is unreachable, the path ends at the nearest reachable point and is done there.
bool AICharacter::NavMeshDone() {
  const bool isThere = m_NavMeshAgent && m_NavMeshAgent->GetRemainingDistance() < 0.5f;
  m_NavMeshFinishedFrames = isThere ? m_NavMeshFinishedFrames + 1 : 0;
  return m_NavMeshFinishedFrames > 10;
}

void AICharacter::LookAt(Vector3 target) {
  const Vector3 offset = target - GetPosition(), ahead = normalised(Vector3(offset.x, 0, offset.z));
  if (ahead != Vector3(0)) m_DesiredRotation = lookRotation(ahead);
}

// ---- late step ----

void AICharacter::OnLateStep() {
  if (!m_Initialised) return;
  if (!m_Travelling && !m_InsideBuilding && !StateOverridesPosition()) LeaveNewBuilding();
  RefreshAnimations();
  m_TravellingFrames = m_Travelling ? m_TravellingFrames + 1 : 0;
  if (m_NavMeshAgent) m_NavMeshAgent->SetEnabled(m_Travelling && !StateOverridesPosition());
}

bool AICharacter::StateOverridesPosition() const {
  const CharacterStateBase* state = m_StateMachine->GetState();
  return state && state->StateOverridesPosition();
}

void AICharacter::RefreshAnimations() {
  UpdateProps();
  CharacterStateBase* state = m_StateMachine->GetState();
  if (state && state->OverrideCharacterAnimations()) return;
  if (m_Travelling && Walk()) return;

  if (!StateOverridesPosition()) {
    StandAtTarget();
    GetObject().SetRotation(slerp(GetObject().GetRotation(), m_DesiredRotation, 0.99f));
  }
  if (!m_Person) logInfo("Null person in AI character!");
  if (const Building* work = m_Person ? m_Person->GetAllocatedBuilding().Get() : nullptr)
    PlayWorkAnimation(*work);
  else
    PlayIdleAnimation(AnimationMappings::GetIdleAnimationForResource(GetCarriedResource()));
  SetAnimationSpeed(1);
}

void AICharacter::StandAtTarget() {
  if (GetPosition() != m_TargetPosition) GetObject().SetPosition(m_TargetPosition);
}

void AICharacter::StopTravelling(AnimationID idle) {
  m_TargetPosition = nearestOnMesh(GetPosition());  // not half a step up a fence
  m_DesiredRotation = GetObject().GetRotation();    // until the next LookAt
  m_Travelling = false;
  PlayAnimation(idle, true);
}

const std::string& AICharacter::GetCarriedResource() const {
  static const std::string nothing;
  return m_Person ? m_Person->GetCarryingResourceID() : nothing;
}

bool AICharacter::IsWalkOver() {
  const bool hasArrived = GetDistanceToDesiredLocaiton() < 0.5f && m_TravellingFrames > 3;
  return (hasArrived || NavMeshDone()) && CanStopHere();
}

// Walks end up to half a unit short of their destination. That may be where somebody else stands, inside the walls of a
// new building, or too far from the villager's work to count as being there. Then the character walks on until none of
// these is so, or to the end.
bool AICharacter::CanStopHere() const {
  if (m_NavMeshAgent->GetRemainingDistance() < .02f) return true;
  const bool isShortOfWork = m_Person && m_Person->GetAllocatedBuilding() && !m_Person->IsAtAllocatedBuilding();
  return !isShortOfWork && isOnMesh(GetPosition()) && !IsTakenByAnother(GetPosition());
}

// Walks out of the walls of a building that has been put down over the character.
void AICharacter::LeaveNewBuilding() {
  const GameWorld* world = GameWorld::GetInstance();
  if (world && world->GetDraggingBuilding()) return;
  const Vector3 position = GetPosition();
  const bool isUnchanged = !NavMesh::HasChanged(m_NavMeshVersion, position, position);
  m_NavMeshVersion = NavMesh::GetVersion();
  if (isUnchanged || isOnMesh(position)) return;
  MoveToFreeLocation([&, spread = 0.f]() mutable {
    spread += .05f;
    const float x = Random::Range(-spread, spread), z = Random::Range(-spread, spread);
    return position + Vector3(x, 0, z);
  });
}

bool AICharacter::Walk() {
  const AnimationID standing = AnimationMappings::GetIdleAnimationForResource(GetCarriedResource());
  if (IsWalkOver()) {
    StopTravelling(standing);
    return false;
  }
  if (GetDistanceToDesiredLocaiton() > 4 && GetCarriedResource().empty())
    StepWalk(AnimationMappings::Run, standing, m_RunSpeed);
  else  // faster where the player does not see it
    StepWalk(AnimationMappings::GetWalkAnimationForResource(GetCarriedResource()), standing,
             IsOffScreen() ? 1.5f * m_RunSpeed : m_WalkSpeed);
  return true;
}

void AICharacter::StepWalk(AnimationID walking, AnimationID standing, float speed) {
  const float time = Clock::GetDelta();
  const float measured = time > 0 ? horizontalDistance(GetPosition(), m_PreviousFramePos) / time : 0;
  m_PreviousFramePos = GetPosition();
  if (measured <= 0.1f || !m_NavMeshAgent || m_NavMeshAgent->IsPathPending()) {
    PlayAnimation(standing, true);
    return;
  }
  m_NavMeshAgent->m_Speed = speed;
  PlayAnimation(walking, true);
  SetAnimationSpeed(measured);
}

bool AICharacter::IsOffScreen() const {
  const CameraController* view = CameraController::GetInstance();
  if (!view || !view->GetCamera()) return false;
  const Vector3 position = view->GetCamera()->WorldToViewport(GetPosition());
  const auto isFarOut = [](float at) { return at < -0.2f || at > 1.2f; };
  return isFarOut(position.x) || isFarOut(position.y);
}

// ---- animations while standing ----

void AICharacter::PlayWorkAnimation(const Building& building) {
  if (building.IsInBuildOrUpgradeState() && building.IsBuilder(*this)) {
    const bool isBuilding = m_RequestedAnimation == AnimationMappings::Interact_Build ||
                            m_RequestedAnimation == AnimationMappings::Interact_Build2;
    if (isBuilding && !m_AnimationIsReplaceable && !IsAnimationFinished()) return;
    PlayAnimation(Random::Range(0, 100) < 60 ? AnimationMappings::Interact_Build2 : AnimationMappings::Interact_Build,
                  true);
  } else if (CharacterStateBase* state = m_StateMachine->GetState()) {
    PlayAnimation(state->GetInteractionAnimation(building), true);
  }
}

void AICharacter::PlayIdleAnimation(AnimationID withoutState) {
  if (!m_AnimationIsReplaceable && !IsAnimationFinished()) return;
  CharacterStateBase* state = m_StateMachine->GetState();
  PlayAnimation(state ? state->GetIdleAnimation() : withoutState, true);
}

// After an animation with tools, the cross-fade to one without would scale the tools up again, so they are hidden anew
// in each frame for a moment.
void AICharacter::UpdateProps() {
  if (!m_SkinnedAnimation) return;
  const auto* remap = m_SkinnedAnimation->GetCurrentRemap();
  if (!remap || !remap->m_ShouldHideProps) {
    m_PropsVisible = 0.2f;
  } else if (m_PropsVisible > 0) {
    HidePropBones();
    m_PropsVisible -= Clock::GetDelta();
  }
}
