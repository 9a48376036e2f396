#pragma once
#include "villagers/states/CharacterStateMachine.h"
#include "villagers/states/Wandering.h"

// A villager with nothing to do: it strolls round the camp fire, and now and then to the building that the current
// lesson is about. As soon as there is work or something to carry, it goes on to that.
class CharacterStateIdle : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  AnimationID GetIdleAnimation() override { return m_IdleLoop.Next(); }
  void OnCampFireMove();

 private:
  void ProcessIdleBehaviour();
  bool VisitLesson();
  void ChoosePlace();

  IdleLoop m_IdleLoop;
  int m_IdleMovementCount = 0, m_IdleMovesUntilTutorialHint = 0;
  float m_IdleTimer = 0;  // seconds of standing
  bool m_HasTargetPos = false;
};
