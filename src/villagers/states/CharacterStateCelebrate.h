#pragma once
#include "villagers/states/CharacterStateMachine.h"

// Joy, towards the player: for as long as everybody celebrates, and then a moment longer.
class CharacterStateCelebrate : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  AnimationID GetIdleAnimation() override { return AnimationMappings::Celebrate; }
  AnimationID GetInteractionAnimation(const Building&) override { return GetIdleAnimation(); }

 private:
  float m_ExitTimer = 0;  // seconds
};
