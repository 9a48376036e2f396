#pragma once
#include <string>
#include <string_view>

#include "play/Player.h"

// A player who also uses the context menu, the build menu and the bell, by touches only.
class MenuPlayer : public Player {
 protected:
  void ReachLevel(int level);  // grants the experience and closes the level-up screen

  // ---- the context menu of the selected building; an option is named by the phrase tag of its label ----
  static bool HasContextButton(std::string_view label);
  void PressContextButton(std::string_view label);

  // ---- the build menu ----
  void OpenBuildMenu();
  // Opens the menu, selects the building's tab and scrolls to its card. Returns the card's name for Screen ("Card3"),
  // or "" after failing the test.
  std::string ShowCard(const std::string& databaseId);
  // Drags the card out of the menu, so that its building appears. The finger stays down.
  Ref<Building> TakeOutCard(const std::string& databaseId);
  // Moves the finger to that point of the island, which must be on the screen.
  void SlideTo(Vector3 position);
  // Drags the card out and lifts the finger over that point of the island.
  Ref<Building> DragCardTo(const std::string& databaseId, Vector3 position);
  // The same onto free ground near the middle of the screen.
  Ref<Building> PlaceBuilding(const std::string& databaseId);
  static Vector3 FindFreeGround(Vector2 gridSize = {4, 4});
  void BuildCampFire();  // the first building of every village, which all others require
  // Presses "Upgrade" on the card and waits for the upgrade panel.
  void OpenUpgradePanel(const std::string& databaseId);

  // ---- the bell ----
  void OpenFromBell(std::string_view page);  // Page::Inbox, Page::Achievements or Page::Settings
};
