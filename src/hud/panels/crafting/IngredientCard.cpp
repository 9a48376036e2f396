/*
 * Fills one requirement card by passing an item and its count on to the slot it extends, while an
 * empty id switches the card off.
 */
#include "hud/panels/crafting/IngredientCard.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameCheats.h"

void IngredientCard::Bind(const SceneBinder& scene, int number) {
  scene.Bind(m_Root, numbered("Ingredient#", number));
  scene.Bind(m_Icon, numbered("IngredientIcon#", number));
  scene.Bind(m_Title, numbered("IngredientTitle#", number));
  scene.Bind(m_Quantity, numbered("IngredientQty#", number));
  scene.Bind(m_BG, numbered("IngredientBG#", number));
  m_Quantity->SetTextBoxType(SVGTextBox_Fit);
}

void IngredientCard::SetItem(const std::string& item, int requiredQty) {
  if (item.empty()) return DisableItem();
  ShowResource(item, GameCheats::CRAFTING_IS_FREE ? 0 : requiredQty);
}

// The two texts are set after SetItem so that they have the last word over what the slot shows for
// a count of 1.
void IngredientCard::SetTool(const std::string& tool) {
  SetItem(tool, 1);
  if (tool.empty()) return;
  m_Title->SetTextTag("UI_Tool");
  m_Quantity->SetTextTag(tool);
}

void IngredientCard::DisableItem() {
  SetEnabled(false);
  m_Icon->SetColour(Colour());
}

void IngredientCard::HideQuantity() { m_Quantity->SetVisible(false); }
