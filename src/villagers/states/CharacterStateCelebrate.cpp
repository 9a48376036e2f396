#include "villagers/states/CharacterStateCelebrate.h"

#include "engine/base/Clock.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/CameraController.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/states/CharacterStateIdle.h"

void CharacterStateCelebrate::OnEnter(AICharacter& character) {
  CharacterStateBase::OnEnter(character);
  m_ExitTimer = 5;
  character.CancelMovement();
}

void CharacterStateCelebrate::Process() {
  if (!AICharacter::GetGlobalCelebration()) {
    m_ExitTimer -= Clock::GetDelta();
    if (m_ExitTimer <= 0) m_StateMachine->ChangeState<CharacterStateIdle>();
  }
  if (const CameraController* view = CameraController::GetInstance())
    m_Character->LookAt(view->GetObject().GetPosition());
}
