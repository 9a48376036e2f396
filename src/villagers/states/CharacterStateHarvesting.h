#pragma once
#include "villagers/states/CharacterStateAtBuilding.h"

// Keeps a villager where it was placed, for scenes that show work. No other state leads to this one: villagers harvest
// in CharacterStateAtBuilding.
class CharacterStateHarvesting : public CharacterStateAtBuilding {
 public:
  void Process() override {}
};
