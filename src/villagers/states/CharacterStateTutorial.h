#pragma once
#include "villagers/states/CharacterStateMachine.h"

// The first lessons place and move the villagers themselves; until they are over these wait.
class CharacterStateTutorial : public CharacterStateBase {
 public:
  void Process() override;
};
