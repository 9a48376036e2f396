#pragma once
#include <string>

#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "villagers/VillagersFixture.h"

// Loads a level table for tests, before the base fixture would load the one of the game.
struct LevelsForTests {
  LevelsForTests();
};

// A camp with five villagers, without buildings, resources or money. The tests do not depend on the game's tables:
// their resource "Coral" is introduced at level 3, and one unit is worth ten percent of that level.
class EconomyFixture : LevelsForTests, public VillagersFixture {
 protected:
  void SetUp() override;

  // Creates the pages and popups that the economy opens, and shows the page "HUD".
  void OpenMenus();
  // Saves the village, changes the values in memory and loads it again.
  void SaveAndReload();
  // The economy as it would be saved now.
  static Json Saved();

  static Economy& Wallet() { return Economy::Instance(); }
  PeopleManager& Villagers() const { return World().GetPeopleManager(); }
};
