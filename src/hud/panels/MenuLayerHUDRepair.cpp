/*
 * Keeps one building's repair costs on screen and starts the repair when enough people are free.
 * ShowMenu stores the building and the return pages in statics, then opens the page. Each focused
 * frame checks that the building still needs repair, refreshes the texts and the people check, and
 * only then handles a button, so a press is judged by that frame's count. Leaving the page lets go
 * of the building.
 */
#include "hud/panels/MenuLayerHUDRepair.h"

#include <cmath>
#include <utility>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "hud/MenuLayerSlideOutMenu.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "world/Building.h"

Ref<Building> MenuLayerHUDRepair::s_Building;

MenuLayerHUDRepair::~MenuLayerHUDRepair() {
  s_Building = nullptr;
  m_PreviousMenu.clear();
  s_menuOnDismiss.clear();
}

void MenuLayerHUDRepair::ShowMenu(const Ref<Building>& building, const std::string& menuOnDismiss) {
  // The upgrade panel forgets its building when it closes, so there is no way back to it.
  const bool canReturn = MenuLayerSlideOutMenu::IsPanelOpenFor(building) && !isOnPage(Page::Upgrade);
  m_PreviousMenu = canReturn ? currentPage() : Page::HUD;
  s_Building = building;
  s_menuOnDismiss = menuOnDismiss;
  startPage(Page::Repair);
}

void MenuLayerHUDRepair::Close() { returnToIsland(); }

bool MenuLayerHUDRepair::Instance() {
  const bool isInstanced = MenuLayerQXMenu::Instance();
  Bind(m_TimeCost, "Time");
  Bind(m_PeopleCount, "PeopleCount");
  Bind(m_DamagedTaskPenalty, "DamagedTaskPenalty");
  Bind(m_RepairDescription, "RepairDescription");
  Bind(m_RepairButton, "RepairButton");
  Bind(m_Label, "Label");
  m_Label->SetTextBoxType(SVGTextBox_Fit);
  return isInstanced;
}

void MenuLayerHUDRepair::EnterPage() {
  MenuLayerQXMenu::EnterPage();
  m_PenaltyPercent = -1;
  // When the page was opened without ShowMenu, no building is set, so the selected one steps in
  // and both ways out lead to the HUD.
  if (s_Building || !GameWorld::GetInstance()) return;
  s_Building = GameWorld::GetInstance()->GetSelectedBuilding();
  m_PreviousMenu = s_menuOnDismiss = Page::HUD;
}

bool MenuLayerHUDRepair::ExitPage(eMenuAction action) {
  if (!MenuLayerQXMenu::ExitPage(action)) return false;
  s_Building = nullptr;
  return true;
}

void MenuLayerHUDRepair::Process() {
  MenuLayerQXMenu::Process();
  if (!HasFocus()) return;
  // Health is a ratio, 1 being whole. Returning here also keeps a null building from Refresh and
  // OnMenuEvent, which use it unchecked.
  if (!s_Building || s_Building->GetHealthPercent() >= 1) return Close();
  Refresh();
  HandleMenuEvent();
}

void MenuLayerHUDRepair::Refresh() {
  m_RepairDescription->SetTextTag(s_Building->IsDestroyed() ? "RepairDescriptionDestroyed" : "RepairDescription");
  ShowPenalty();
  showDuration(*m_TimeCost, s_Building->GetSecondsRequiredForFullRepair());

  const int needed = s_Building->GetNumPeopleRequiredForRepair();
  const int available = GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount();
  // Equality is enough: 3 needed with 3 free shows "3/3" at full opacity, while 2 free dims the
  // button to .4 and OnMenuEvent refuses the repair.
  m_EnoughPeople = needed <= available;
  m_RepairButton->SetOpacity(m_EnoughPeople ? 1 : .4f);
  m_PeopleCount->SetText(std::to_string(available) + "/" + std::to_string(needed));
  m_Label->SetTextTag(m_EnoughPeople ? "StartRepair" : "NoPeopleAvailable");
}

void MenuLayerHUDRepair::ShowPenalty() {
  m_DamagedTaskPenalty->SetVisible(!s_Building->IsDestroyed() && s_Building->ShouldApplyProductionPenaltyWhenDamaged());
  // A ratio of .254 gives 25. The text is written only when this whole number changes, as
  // ShowPenalty runs each focused frame.
  const int percent = int(std::nearbyint(s_Building->GetProductionTimePenaltyRatio() * 100));
  if (std::exchange(m_PenaltyPercent, percent) != percent)
    m_DamagedTaskPenalty->SetText(phraseWith("DamagedTaskPenalty", {std::to_string(percent)}));
}

bool MenuLayerHUDRepair::OnMenuEvent(int code) {
  if (code == eExit) {
    startPage(s_menuOnDismiss.empty() ? m_PreviousMenu : s_menuOnDismiss);
  } else if (code == eStartRepair && m_EnoughPeople) {
    startPage(m_PreviousMenu);
    s_Building->StartRepair();
  }
  return code == eExit || code == eStartRepair;
}
