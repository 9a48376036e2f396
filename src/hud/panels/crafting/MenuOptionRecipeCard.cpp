/*
 * Ties a list row to a recipe: Refresh fills the card from the shared recipe list by index, and
 * Process slides the card and advances its pulse.
 */
#include "hud/panels/crafting/MenuOptionRecipeCard.h"

#include "hud/panels/MenuLayerHUDCrafting.h"
#include "villagers/jobs/CraftingDatabase.h"

void MenuOptionRecipeCard::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  m_RecipeCard.SetMenuData(SceneBinder(GetEntity()).Get(GetName()));
  m_RestX = m_RecipeCard.m_Root->GetPosition().x;
}

void MenuOptionRecipeCard::Refresh(int index) {
  MenuOption::Refresh(index);
  m_Index = index;
  // Starting a pulse takes the icon's current scale as its low end, so a reused row must first
  // return to its default scale.
  m_RecipeCard.SetPulsing(false);
  const auto& recipes = MenuLayerHUDCrafting::GetRecipes();
  if (size_t(index) >= recipes.size()) return;
  const CraftingData& recipe = *recipes[size_t(index)];
  m_RecipeCard.SetRecipe(recipe);
  if (!s_HintMenuItemID.empty()) m_RecipeCard.SetPulsing(recipe.m_ProductId == s_HintMenuItemID);
}

void MenuOptionRecipeCard::Process() {
  constexpr float kHiddenDistance = 900;  // scene units; farther right than the list is wide
  MenuOption::Process();
  // Counted from the rest position, so offsets do not add up: a ratio of .5 puts the card 450
  // units to the right.
  m_RecipeCard.m_Root->SetPositionX(m_RestX + kHiddenDistance * MenuLayerHUDCrafting::GetItemHideRatio(m_Index));
  m_RecipeCard.Process();
}
