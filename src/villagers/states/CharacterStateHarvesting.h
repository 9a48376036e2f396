#pragma once
#include "villagers/states/CharacterStateAtBuilding.h"

// Stands where it is put, for scenes that show somebody at work. Villagers harvest in their at-building state.
class CharacterStateHarvesting : public CharacterStateAtBuilding {
 public:
  void Process() override {}
};
