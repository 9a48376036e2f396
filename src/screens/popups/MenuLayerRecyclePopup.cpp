/*
 * Lets the player choose how many units of one stored resource to throw away. EnterPage starts at
 * one unit, and the plus and minus buttons go through SetAmount, which clamps the number and
 * rewrites both texts. Confirming takes the units from Economy, saves the profile, refreshes the
 * storehouse panel and then closes the popup as the exit button does.
 */
#include "screens/popups/MenuLayerRecyclePopup.h"

#include <algorithm>

#include "Kiv/Menus/MenuHost.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"

bool MenuLayerRecyclePopup::Instance() {
  const bool isInstanced = MenuLayerMessageBox::Instance();
  Bind(m_Title, "RecycleItem");
  Bind(m_Quantity, "ItemCount");
  for (SVGText* text : {m_Title, m_Quantity}) text->SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerRecyclePopup::EnterPage() {
  MenuLayerMessageBox::EnterPage();
  Kiv::Debug::Assert(!m_ResourceId.empty(), "MenuLayerRecyclePopup Inventory.Resource not set!");
  SetAmount(1);
}

bool MenuLayerRecyclePopup::ExitPage(eMenuAction action) {
  // The id lasts for one showing only, so a caller that does not set it again meets the assert in
  // EnterPage instead of recycling the previous resource.
  m_ResourceId.clear();
  return MenuLayerMessageBox::ExitPage(action);
}

void MenuLayerRecyclePopup::SetAmount(int amount) {
  // The floor of 1 is applied last. With 3 owned, 4 becomes 3 and 0 becomes 1.
  m_AmountToRecycle = std::max(std::min(amount, Economy::Instance().GetResourceAmount(m_ResourceId)), 1);
  UpdateText();
}

void MenuLayerRecyclePopup::UpdateText() {
  const int owned = Economy::Instance().GetResourceAmount(m_ResourceId);
  m_Title->SetText(phraseWith("RecycleItem", {phrase(m_ResourceId, m_ResourceId)}));
  m_Quantity->SetText(writeAmountOf(m_AmountToRecycle, owned));
}

void MenuLayerRecyclePopup::Process() {
  MenuLayerMessageBox::Process();
  if (HasFocus()) MenuHost::Get().holdTouch();
  HandleMenuEvent();
}

bool MenuLayerRecyclePopup::OnMenuEvent(int code) {
  switch (code) {
    case ePlus:
    case eMinus:
      SetAmount(m_AmountToRecycle + (code == ePlus ? 1 : -1));
      return true;
    case eRecycle:
      if (!m_ResourceId.empty()) Economy::Instance().ModifyResourceAmount(m_ResourceId, -m_AmountToRecycle, false);
      PlayerProfile::Instance().Save();
      MenuLayerHUDStoreHouse::ForceRefresh();
      [[fallthrough]];
    case eExit:
      removePopup(Popup::Recycle);
      return true;
    default:
      return false;
  }
}
