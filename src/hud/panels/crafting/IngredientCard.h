#pragma once
#include <string>

#include "hud/widgets/ResourceSlot.h"

// One requirement of the selected recipe in the crafting panel: an ingredient, the villager or the tool.
struct IngredientCard : ResourceSlot {
  void Bind(const SceneBinder& scene, int number);

  void SetItem(const std::string& item, int requiredQty);  // "" disables the card
  void DisableItem();
  void HideQuantity();
};
