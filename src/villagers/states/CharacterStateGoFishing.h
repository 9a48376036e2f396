#pragma once
#include "villagers/states/CharacterStateMachine.h"

// A member of the fishing crew walks to the boat, rows, fishes, and leaves the boat when it is back on the shore.
class CharacterStateGoFishing : public CharacterStateBase {
 public:
  enum State { eInit = 0, eTravelToBoardLocation = 1, eBoardBoat = 2, eOnBoat = 3 };

  void OnEnter(AICharacter& character) override;
  void Process() override;
  void OnExit() override;
  void OnReturnFromIdle() override { m_State = eOnBoat; }
  bool StateOverridesPosition() const override { return m_State == eOnBoat; }
  bool IsOnboardBoat() const override { return m_State == eOnBoat; }
  bool OverrideCharacterAnimations() override;

 private:
  bool IsAssignedToFishing() const;
  void PlaceInSeat();
  void LeaveBoat();
  void PlayFishingAnimation();

  State m_State = eInit;
};
