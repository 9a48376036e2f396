/*
 * Copies one name and its value from the list lent through SetData into the two texts of a row, so
 * that list has to live as long as rows are refreshed.
 */
#include "hud/panels/MenuOptionCampStatRow.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/text/SVGText.h"

void MenuOptionCampStatRow::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  const SceneBinder row(m_SVGEntity);
  row.Bind(m_Title0, "Key0");
  row.Bind(m_Value0, "Value0");
}

// The list hides the rows beyond its end.
void MenuOptionCampStatRow::Refresh(int index) {
  if (!s_Data || size_t(index) >= s_Data->size()) return;
  const RowData& data = (*s_Data)[size_t(index)];
  m_Title0->SetText(data.m_Title0);
  m_Value0->SetText(data.m_Value0);
}
