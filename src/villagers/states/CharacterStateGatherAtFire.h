#pragma once
#include "villagers/states/CharacterStateMachine.h"

// The player has called everybody to the camp fire; work rests meanwhile.
class CharacterStateGatherAtFire : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  AnimationID GetInteractionAnimation(const Building&) override { return AnimationMappings::Idle; }
  void OnCampFireMove();

 private:
  float m_IdleTimer = 0;  // seconds of standing
  bool m_HasTargetPos = false;
};
