#pragma once
#include "core/framework/events/CallBackManager.h"
#include "villagers/states/CharacterStateMachine.h"

// A villager at work: it walks to its building and stays there, changing position now and then, until it is released.
class CharacterStateAtBuilding : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  void OnReturnFromIdle() override;
  virtual void SetLookAt();
  void OnBuildingMoved(const EventData& data);

 protected:
  void MoveToBuilding();

  // Runs only while the villager stands, and is not reset between visits, so at a new building the villager moves on
  // from its first position at once.
  float m_Timer = 0;
  bool m_HasTargetPos = false;
  Ref<Building> m_Building;
};
