#pragma once
#include "villagers/states/CharacterStateAtBuilding.h"
#include "world/Store.h"

// A villager takes what its work has yielded to the store house and waits beside it until the player takes it in.
class CharacterStateReturnResourceToStore : public CharacterStateAtBuilding {
 public:
  enum SubState { eInit = 0, eTraveling = 1, eWaitingForCollection = 2 };

  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  void OnReturnFromIdle() override;
  AnimationID GetIdleAnimation() override;
  void OnBuildingMoved(const EventData& data);
  SubState GetSubState() const { return m_Substate; }

 private:
  void SetOff();
  bool HasArrived() const;
  void Deliver();
  void LeavePiles();
  void PlaceMovingPile();

  Store::PendingPtr m_CarryingResorces;  // the load on its way, with all who carry a part of it
  SubState m_Substate = eInit;
};
