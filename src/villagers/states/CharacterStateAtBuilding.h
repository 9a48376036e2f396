#pragma once
#include "core/framework/events/EventData.h"
#include "villagers/states/CharacterStateMachine.h"

// A villager who is allocated to a building walks there and stays, moving to another visit point now and then, until it
// is released.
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

  // Seconds until the villager moves to another visit point. Runs only while it stands, and keeps its value between
  // visits to buildings.
  float m_Timer = 0;
  bool m_HasTargetPos = false;
  Ref<Building> m_Building;
};
