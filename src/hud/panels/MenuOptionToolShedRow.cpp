#include "hud/panels/MenuOptionToolShedRow.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "economy/TechTree.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "hud/widgets/UnlockNote.h"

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

// A tool that is crafted comes with a level of the shed, any other with a level of the player.
void MenuOptionToolShedRow::SetIntroducedAt(const std::string& id) {
  if (const int shedLevel = Economy::Instance().GetToolIntroducedAtShedLevel(id); shedLevel < 0) {
    showUnlockLevel(*m_UnlocksAt, id);
  } else {
    m_UnlocksAt->SetVisible(TechTree::Instance().GetBuildingPeakLevel("ToolShed") < shedLevel);
    m_UnlocksAt->SetText(phraseWith("ToolIntroducedAt", {std::to_string(shedLevel)}));
    m_UnlocksAt->SetFillColour(GameConfig::COLOR_WARNING);
  }
  m_Title->SetVisible(!m_UnlocksAt->IsVisible());
}
