#pragma once
#include "villagers/states/CharacterStateMachine.h"

// One of the fishing crew: it walks to the boat, rows, fishes, and comes ashore when the boat is back.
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
  bool HasJob() const;
  void Sit();
  void GoAshore();
  void Fish();

  State m_State = eInit;
};
