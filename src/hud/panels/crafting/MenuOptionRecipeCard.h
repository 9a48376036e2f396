#pragma once
#include <cstdint>
#include <string>

#include "Kiv/Menus/MenuOption.h"
#include "hud/panels/crafting/RecipeCard.h"

// A recycled row of the crafting panel's list. It shows one of MenuLayerHUDCrafting::GetRecipes on its card.
class MenuOptionRecipeCard : public MenuOption {
 public:
  void SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) override;
  void Refresh(int index) override;
  void Process() override;

  static inline std::string s_HintMenuItemID;     // the product whose recipes pulse; "" for none
  static inline int64_t m_HintAssignedTime = -1;  // game time

  RecipeCard m_RecipeCard;

 private:
  int m_Index = -1;  // in the whole list
  float m_RestX = 0;
};
