#pragma once
#include "villagers/states/CharacterStateMachine.h"
#include "villagers/states/Wandering.h"

// An animal wanders and stands about: close to the building that owns it, or else within the player's view.
class CharacterStateAnimal : public CharacterStateBase {
 public:
  void OnEnter(AICharacter& character) override;
  void Process() override;
  AnimationID GetIdleAnimation() override { return m_IdleLoop.Next(); }

 private:
  void ChooseDestination(const Building* owner);

  IdleLoop m_IdleLoop;
  float m_IdleTimer = 0;  // seconds; runs only while the animal stands
  bool m_HasTargetPos = false;
};
