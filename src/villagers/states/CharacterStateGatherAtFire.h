#pragma once
#include "villagers/states/CharacterStateMachine.h"

// Stands at the camp fire while the player gathers all villagers there. Their work pauses meanwhile.
class CharacterStateGatherAtFire : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  AnimationID GetInteractionAnimation(const Building&) override { return AnimationMappings::Idle; }
  void OnCampFireMove();

 private:
  float m_IdleTimer = 0;  // seconds until the next move; runs only while the villager stands
  bool m_HasTargetPos = false;
};
