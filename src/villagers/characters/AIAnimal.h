#pragma once
#include "villagers/characters/AICharacter.h"

// An animal that roams the island, or stays near the building that owns it.
class AIAnimal : public AICharacter {
 public:
  void OnStep() override;

 protected:
  void Initialise() override;
  void RefreshAnimations() override;
};
