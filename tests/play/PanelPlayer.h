#pragma once
#include <string>
#include <string_view>

#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "play/MenuPlayer.h"
#include "villagers/jobs/CraftingBuilding.h"

// A player who also starts jobs through the crafting and harvest panels, by touches only.
class PanelPlayer : public MenuPlayer {
 protected:
  void LoadIdleVillage(const std::string& name);  // a prepared village without its running harvests and recipes
  void FinishExpedition();                        // "MidGame" was saved with the boat house's boat at sea

  Ref<CraftingBuilding> OpenWorkshop(std::string_view databaseId = "Workshop");
  // Scrolls the crafting panel to that recipe and returns the name of its icon for Screen.
  std::string ShowRecipe(std::string_view recipeId);
  void DragRecipeToQueue(std::string_view recipeId);

  // `option` is the context button's label: the resource, or "Expedition".
  Ref<Building> OpenHarvestPanel(std::string_view databaseId, std::string_view option);
  Ref<Building> SendCrew(std::string_view databaseId, std::string_view option, int people);  // and back to the HUD

  // Waits for the generic popup and presses its option with that index, counted from 0.
  void Answer(int option);

  static Economy& Wallet() { return Economy::Instance(); }
  static int Stock(std::string_view resourceId) { return Wallet().GetResourceAmount(resourceId); }
  static int FreeVillagers() { return World().GetPeopleManager().GetAvailablePeopleCount(); }
};
