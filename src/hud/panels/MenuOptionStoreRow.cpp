/*
 * Lays the store house's flat list of resources out in rows of three cells. Refresh fills the
 * cells that belong to the row's index, Process fades the row by the ratio that the panel gives
 * for that index, and HitTestItems finds the cell under a point. SetMenuData has to bind the cells
 * before any of this.
 */
#include "hud/panels/MenuOptionStoreRow.h"

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/widgets/UnlockNote.h"

void MenuOptionStoreRow::SetMenuData(MenuLayer& layer, SVGResource* svg, const pugi::xml_node& element) {
  MenuOption::SetMenuData(layer, svg, element);
  for (int i = 0; StoreHouseItem & item : m_Items) {
    SceneBinder(m_SVGEntity).Bind(item.m_Root, numbered("Item#", i++));
    // The parts have the same names in every cell, so they are looked up below the cell's own
    // root.
    const SceneBinder cell(item.m_Root);
    cell.Bind(item.m_Title, "Item0_Title");
    cell.Bind(item.m_Quantity, "Item0_Count");
    cell.Bind(item.m_Recycle, "Item0_Recycle");
    cell.Bind(item.m_Icon, "Item0_Icon");
    cell.Bind(item.m_UnlocksAt, "Item0_UnlockLvl");
    cell.Bind(item.m_BG, "Item0_Frame");
    item.m_Title->SetTextBoxType(SVGTextBox_Fit);
  }
}

void MenuOptionStoreRow::Refresh(int index) {
  m_Index = index;
  const std::vector<std::string>& ids = MenuLayerHUDStoreHouse::GetReourcesStored();
  // Row 2 starts at entry 6. In a list of 8 it shows entries 6 and 7 and hides its last cell.
  for (auto next = size_t(index * ITEMS_PER_ROW); StoreHouseItem & item : m_Items) {
    if (next >= ids.size()) {
      item.HideItem();
      continue;
    }
    const std::string& id = ids[next++];
    item.SetItem(id, Economy::Instance().GetResourceAmount(id));
    // SetItem has just hidden this note, so it can only come back here.
    if (MenuLayerHUDStoreHouse::ShowIntroducedAtText())
      showUnlockLevel(*item.m_UnlocksAt, Economy::Instance().GetResourceIntroducedAtLevel(id));
  }
}

void MenuOptionStoreRow::Process() {
  MenuOption::Process();
  // A hide ratio of 0.25 gives an opacity of 0.75, written only when it differs from the present
  // one.
  const float opacity = 1 - MenuLayerHUDStoreHouse::GetItemHideRatio(m_Index);
  if (m_SVGEntity && m_SVGEntity->GetOpacity() != opacity) m_SVGEntity->SetOpacity(opacity);
}

const MenuOptionStoreRow::StoreHouseItem* MenuOptionStoreRow::HitTestItems(Vector2 point) const {
  if (!ClipBoxOK(point)) return nullptr;
  for (const StoreHouseItem& item : m_Items)
    if (item.m_BG->IsShown() && item.m_BG->HitTest(point)) return &item;
  return nullptr;
}

void MenuOptionStoreRow::StoreHouseItem::SetItem(const std::string& id, int amount) {
  m_ResourceId = id;
  m_CanBeRecycled = !SettingsDatabase::Instance().IsItemATool(id);
  m_Root->SetVisible(true);
  // Tools cannot be recycled, which the cell shows by being half transparent.
  m_Root->SetOpacity(m_CanBeRecycled ? 1 : .5f);
  m_Title->SetTextTag(id);
  m_Quantity->SetNumber(amount, SVGTextNumberFormat_Separated);
  Economy::Instance().SetResourceIcon(*m_Icon, id);
  m_Recycle->SetVisible(false);
  m_UnlocksAt->SetVisible(false);
}

void MenuOptionStoreRow::StoreHouseItem::HideItem() {
  m_ResourceId.clear();
  m_Root->SetVisible(false);
}
