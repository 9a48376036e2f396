#pragma once
#include <string>

#include "engine/objects/Ref.h"

class Building;
class ResourceBundle;

// What the rules of the game ask of the panels that open over the island.

class MenuLayerHUDCampStatus {
 public:
  enum Tab { eCamp = 0, ePeople = 1 };
  static void OpenMenu(Tab defaultTab);
};

class MenuLayerHUDCrafting {
 public:
  static void SetHintMenuItem(const std::string& itemId);
  static void TagRefreshNeeded();  // rebuilds its lists at its next step
};

class MenuLayerHUDLevelUp {
 public:
  static void SetRewards(const ResourceBundle& rewards);  // before the page "LevelUp" starts
  static bool IsShowing();
};

class MenuLayerHUDRepair {
 public:
  static void ShowMenu(const Ref<Building>& building, const std::string& menuOnDismiss);
};

class MenuLayerHUDStoreHouse {
 public:
  enum Display { eInventory = 1, eTools = 2 };
  static void SetMode(Display display);
};

class MenuLayerHUDUpgrade {
 public:
  static void SetBuilding(const Ref<Building>& building);  // before the page "Upgrade" starts
};
