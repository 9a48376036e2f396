#pragma once
#include "villagers/states/CharacterStateAtBuilding.h"
#include "world/Store.h"

// A villager carries the yield of its work to the store house and waits there until the player collects it.
class CharacterStateReturnResourceToStore : public CharacterStateAtBuilding {
 public:
  enum SubState { eInit = 0, eTraveling = 1, eWaitingForCollection = 2 };

  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  void OnReturnFromIdle() override;
  AnimationID GetIdleAnimation() override;
  void OnBuildingMoved(const EventData& data);

 private:
  void StartTrip();
  bool HasArrived() const;
  void Deliver();
  void LeavePiles();
  void UpdateMovingPile();

  Store::PendingPtr m_CarryingResorces;  // the pile on its way to the store, with all its carriers
  SubState m_Substate = eInit;
};
