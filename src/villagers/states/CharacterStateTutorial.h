#pragma once
#include "villagers/states/CharacterStateMachine.h"

// Does nothing until the first tutorial steps are over, because these steps move the villagers themselves.
class CharacterStateTutorial : public CharacterStateBase {
 public:
  void Process() override;
};
