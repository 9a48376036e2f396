/*
 * Shows one villager to a row, taken from the list lent through SetData. Refresh picks the
 * villager at the row's index and keeps the person in m_Person, so that the name event can later
 * redraw name and portrait without going back to the list.
 */
#include "hud/panels/MenuOptionPeopleStatusRow.h"

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/events/EventManager.h"
#include "hud/widgets/Portrait.h"

void MenuOptionPeopleStatusRow::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  // The event can arrive before the first Refresh. There is no person yet, so the callback returns
  // before it touches the parts that are bound below.
  EventManager::Instance().RegisterForEvent({this, &MenuOptionPeopleStatusRow::RefreshNameCallBack},
                                            REFRESH_NAME_EVENT_ID);
  const SceneBinder row(m_SVGEntity);
  row.Bind(m_Portrait, "Icon0");
  row.Bind(m_Status, "Status");
  row.Bind(m_Name, "Name");
  row.Bind(m_Message, "Message");
  row.Bind(m_ActionIconFrame, "ActionIconFrame");
  row.Bind(m_ActionIcon, "ActionIcon");
  for (SVGText* line : {m_Name, m_Status}) line->SetTextBoxType(SVGTextBox_Fit);
  // The longest lines that villagers say would need a third row at the normal size. Glyphs overhang the box a little.
  constexpr float kOverhang = 10, kMinMessageSize = 28;
  m_Message->SetAutoFontSize(m_Message->GetTextBoxSize() + kOverhang, kMinMessageSize, m_Message->GetFontSize());
}

// The list hides the rows beyond its end.
void MenuOptionPeopleStatusRow::Refresh(int index) {
  const RowData* data = s_Data && size_t(index) < s_Data->size() ? &(*s_Data)[size_t(index)] : nullptr;
  // Cleared when there is no list or the row lies past its end, so that a later name event does
  // not draw the former villager again.
  m_Person = data ? data->m_Person : nullptr;
  if (!m_Person) return;
  RefreshNameCallBack();
  m_Status->SetText(m_Person->GetStatusText());
  m_Message->SetText(data->m_PeopleStatusMessage);

  const std::string actionIcon = m_Person->GetActionIcon();
  m_ActionIconFrame->SetVisible(!actionIcon.empty());
  m_ActionIcon->SetVisible(!actionIcon.empty());
  if (!actionIcon.empty()) m_ActionIcon->SetTexture(actionIcon);
}

void MenuOptionPeopleStatusRow::RefreshNameCallBack() {
  if (!m_Person) return;
  m_Name->SetText(m_Person->Name());
  showPortrait(*m_Portrait, *m_Person);
}
