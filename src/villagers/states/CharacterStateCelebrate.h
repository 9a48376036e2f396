#pragma once
#include "villagers/states/CharacterStateMachine.h"

// Cheers towards the camera during a global celebration and for five seconds after it.
class CharacterStateCelebrate : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  AnimationID GetIdleAnimation() override { return AnimationMappings::Celebrate; }
  AnimationID GetInteractionAnimation(const Building&) override { return GetIdleAnimation(); }

 private:
  float m_ExitTimer = 0;  // seconds
};
