/*
 * Shows one tool of the tool shed's list with its amount or, while the player owns none, a note on
 * when it becomes available. Refresh writes the item first and the note second, because the note
 * decides whether the title can be seen.
 */
#include "hud/panels/MenuOptionToolShedRow.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "economy/TechTree.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/widgets/UnlockNote.h"
#include "villagers/jobs/CraftingDatabase.h"

void MenuOptionToolShedRow::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  const SceneBinder row(m_SVGEntity);
  row.Bind(m_Title, "VAR:ToolTitle");
  row.Bind(m_Quantity, "VAR:Qty");
  row.Bind(m_Icon, "VAR:ResourceIcon");
  row.Bind(m_UnlocksAt, "VAR:ToolBlurb");
}

// The list hides the rows beyond its end.
void MenuOptionToolShedRow::Refresh(int index) {
  const std::vector<std::string>& tools = MenuLayerHUDToolShed::GetReourcesStored();
  if (size_t(index) >= tools.size()) return;
  const std::string& id = tools[size_t(index)];
  SetItem(id, Economy::Instance().GetResourceAmount(id));
  SetIntroducedAt(id);
}

void MenuOptionToolShedRow::SetItem(const std::string& id, int amount) {
  m_Title->SetTextTag(id);
  m_Quantity->SetNumber(amount, SVGTextNumberFormat_General);
  Economy::Instance().SetResourceIcon(*m_Icon, id);
}

// Names the next level that the player needs for a tool: first that of the shed, then the player's own.
void MenuOptionToolShedRow::SetIntroducedAt(const std::string& id) {
  const Economy& economy = Economy::Instance();
  const CraftingData* recipe = CraftingDatabase::Instance().GetRecipeByProduct(id);
  // For a tool introduced at shed level 3 and a peak level of 2, the note names level 3 in the
  // warning colour. From a peak of 3 on, the other branch takes over.
  if (const int shedLevel = economy.GetToolIntroducedAtShedLevel(id);
      TechTree::Instance().GetBuildingPeakLevel("ToolShed") < shedLevel) {
    m_UnlocksAt->SetVisible(true);
    m_UnlocksAt->SetText(phraseWith("ToolIntroducedAt", {std::to_string(shedLevel)}));
    m_UnlocksAt->SetFillColour(GameConfig::COLOR_WARNING);
  } else {
    // A tool without a recipe falls back on the level that Economy gives.
    showUnlockLevel(*m_UnlocksAt, recipe ? recipe->m_UnlocksAtXpLevel : economy.GetResourceIntroducedAtLevel(id));
  }
  // Comes after both branches, so that owning the tool removes the note whichever of them wrote
  // it.
  if (economy.GetResourceAmount(id) > 0) m_UnlocksAt->SetVisible(false);
  // Title and note take turns, so this has to wait until the note's visibility is settled.
  m_Title->SetVisible(!m_UnlocksAt->IsVisible());
}
