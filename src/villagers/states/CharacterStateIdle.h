#pragma once
#include "villagers/states/CharacterStateMachine.h"
#include "villagers/states/Wandering.h"

// A villager with nothing to do walks about near the camp fire, and now and then to the building that the current
// tutorial step is about. It leaves this state as soon as it is allocated to a building or carries something.
class CharacterStateIdle : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  AnimationID GetIdleAnimation() override { return m_IdleLoop.Next(); }
  void OnCampFireMove();

 private:
  void ProcessIdleBehaviour();
  bool VisitTutorialBuilding();
  void ChooseDestination();

  IdleLoop m_IdleLoop;
  int m_IdleMovementCount = 0, m_IdleMovesUntilTutorialHint = 0;
  float m_IdleTimer = 0;  // seconds until the next walk; runs only while the villager stands
  bool m_HasTargetPos = false;
};
