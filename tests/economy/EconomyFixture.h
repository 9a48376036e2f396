#pragma once
#include <string>

#include "economy/Economy.h"
#include "villagers/VillagersFixture.h"

// Levels of the player that no change of the game's tables disturbs. They must be there before the camp reads its own.
struct OwnLevels {
  OwnLevels();
};

// A camp with five villagers and no buildings, an empty stock and no money. Nothing that it knows of by name comes from
// the game's tables: "Coral" is worth ten percent of level 3 and is first met there.
class EconomyFixture : OwnLevels, public VillagersFixture {
 protected:
  void SetUp() override;

  // A page "HUD", which is current, with pages and popups of the names that the rules ask for.
  void OpenMenus();
  // The game ends as if by a power cut right after a save, and comes back to what was saved.
  void Return();
  // What the saved economy looks like now.
  static Json Saved();

  static Economy& Wallet() { return Economy::Instance(); }
  PeopleManager& Villagers() const { return World().GetPeopleManager(); }
};
