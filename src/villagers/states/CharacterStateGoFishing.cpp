#include "villagers/states/CharacterStateGoFishing.h"

#include "engine/objects/SceneObject.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/fishing/FishingBoat.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/states/CharacterStateIdle.h"

void CharacterStateGoFishing::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  m_State = eInit;
  if (FishingBoat* boat = FishingBoat::GetInstance()) boat->RegisterCharacter(&character);
}

void CharacterStateGoFishing::OnExit() {
  if (FishingBoat* boat = FishingBoat::GetInstance()) boat->RemoveCharacter(m_Character);
}

// A villager who has been allocated to another building meanwhile counts as released.
bool CharacterStateGoFishing::IsAssignedToFishing() const {
  const auto& person = m_Character->GetPerson();
  return person && dynamic_cast<const FishingSpot*>(person->GetAllocatedBuilding().Get());
}

void CharacterStateGoFishing::Process() {
  const FishingBoat* boat = FishingBoat::GetInstance();
  if (!boat) {
    if (!IsAssignedToFishing()) m_StateMachine->ChangeState<CharacterStateIdle>();
    return;
  }
  const bool isOut = boat->GetState() == FishingBoat::eOnWayToSpot || boat->GetState() == FishingBoat::eAtFishingSpot;
  switch (m_State) {
    case eInit:
      if (!isOut) m_Character->MoveToLocation(boat->GetBeachBoardLocation(m_Character));
      m_State = isOut ? eBoardBoat : eTravelToBoardLocation;
      break;
    case eTravelToBoardLocation:
      if (!IsAssignedToFishing())
        m_StateMachine->ChangeState<CharacterStateIdle>();
      else if (!m_Character->IsTravelling() && boat->GetState() == FishingBoat::eOnShore)
        m_State = eBoardBoat;
      break;
    case eBoardBoat:
      m_State = eOnBoat;
      break;
    case eOnBoat:
      PlaceInSeat();
      if (!IsAssignedToFishing() && boat->GetState() == FishingBoat::eOnShore) LeaveBoat();
      break;
  }
}

// Rowers face the stern. While fishing, the villagers on both sides face the water.
void CharacterStateGoFishing::PlaceInSeat() {
  const FishingBoat& boat = *FishingBoat::GetInstance();
  SceneObject& body = m_Character->GetObject();
  body.SetPosition(boat.GetSeatLocation(m_Character));
  const bool isFishing = boat.GetState() == FishingBoat::eAtFishingSpot;
  float turn = 0;
  switch (boat.GetSeatID(m_Character)) {
    case FishingBoat::eBow:
      break;
    case FishingBoat::eRightFront:
    case FishingBoat::eRightBack:
      turn = isFishing ? 90 : 180;
      break;
    case FishingBoat::eLeftFront:
    case FishingBoat::eLeftBack:
      turn = isFishing ? -90 : 180;
      break;
    default:  // the boat has no seat for this one
      if (isFishing) return;
      turn = 180;
  }
  body.SetRotation(boat.GetObject().GetRotation() * fromEuler(0, turn, 0));
}

void CharacterStateGoFishing::LeaveBoat() {
  const Vector3 beach = FishingBoat::GetInstance()->GetBeachBoardLocation(m_Character);
  m_Character->TeleportToLocation(beach);
  m_Character->MoveToLocation(beach);
  m_StateMachine->ChangeState<CharacterStateIdle>();
}

bool CharacterStateGoFishing::OverrideCharacterAnimations() {
  const FishingBoat* boat = FishingBoat::GetInstance();
  if (m_State != eOnBoat || !boat) return false;
  if (boat->GetState() == FishingBoat::eAtFishingSpot) {
    PlayFishingAnimation();
    return true;
  }
  AnimationID movement = AnimationMappings::Idle;
  switch (boat->GetSeatID(m_Character)) {
    case FishingBoat::eLeftFront:
    case FishingBoat::eLeftBack:
      movement = AnimationMappings::RowingBoat_Right;
      break;
    case FishingBoat::eRightFront:
    case FishingBoat::eRightBack:
      movement = AnimationMappings::RowingBoat_Left;
      break;
    case FishingBoat::eBow:
      break;
    default:
      return false;
  }
  m_Character->PlayAnimation(movement, true);
  return true;
}

// Casts the rod once and then repeats the waiting animation.
void CharacterStateGoFishing::PlayFishingAnimation() {
  const AnimationID current = m_Character->GetCurrentAnimationMapping();
  if (current != AnimationMappings::Fishing_Cast && current != AnimationMappings::Fishing_Idle)
    m_Character->PlayAnimation(AnimationMappings::Fishing_Cast, true);
  else if (m_Character->IsAnimationFinished())
    m_Character->PlayAnimation(AnimationMappings::Fishing_Idle, true);
}
