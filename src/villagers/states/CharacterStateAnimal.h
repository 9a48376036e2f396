#pragma once
#include "villagers/states/CharacterStateMachine.h"
#include "villagers/states/Wandering.h"

// Animals graze: those of a building close to it, the others wherever the player looks.
class CharacterStateAnimal : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  AnimationID GetIdleAnimation() override { return m_IdleLoop.Next(); }

 private:
  void ComeHome(const Building& home);
  void ChoosePlace(const Building* home);

  IdleLoop m_IdleLoop;
  float m_IdleTimer = 0;  // seconds of standing
  bool m_HasTargetPos = false;
};
