#pragma once
#include "core/framework/events/CallBackManager.h"
#include "villagers/states/CharacterStateMachine.h"

// A villager at work: it walks to its building and stays there, changing its place now and then, until it is released.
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
  bool IsTargetTakenByCrew() const;  // another worker stands there or is walking there

  // Counts only while it stands, and goes on where it was at the last visit: the first place at a new building is left
  // for a second one at once.
  float m_Timer = 0;
  bool m_HasTargetPos = false;
  Ref<Building> m_Building;
};
