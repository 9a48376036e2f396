#pragma once
#include <string>

#include "hud/widgets/ResourceSlot.h"

// One requirement of the selected recipe in the crafting panel: an ingredient, the villager or the tool.
struct IngredientCard : ResourceSlot {
  void Bind(const SceneBinder& scene, int number);

  void SetItem(const std::string& item, int requiredQty);  // "" disables the card
  // A tool is not used up, so its name stands in place of a count, in the colour of that count. "" disables the card.
  void SetTool(const std::string& tool);
  void DisableItem();
  void HideQuantity();
};
