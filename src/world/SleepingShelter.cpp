/*
 * Connects the shelter to the list of villagers, which opens on selection or through a context
 * button, and keeps a reference to the shelter that started last.
 */
#include "world/SleepingShelter.h"

#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "screens/Pages.h"

Ref<SleepingShelter> SleepingShelter::s_Instance;
SleepingShelter* SleepingShelter::GetInstance() { return s_Instance.Get(); }

void SleepingShelter::OnStart() {
  // Runs before the assignment, while GetInstance still gives the earlier shelter.
  WarnOfAnother(GetInstance(), "SleepingShelters");
  s_Instance = this;
  m_ShowLabel = true;
  Building::OnStart();
}

void SleepingShelter::RaiseTo(int level) {
  // A running upgrade is finished first, so that the comparison uses the level after it. A level
  // that is not higher is not set, so this does not lower the shelter.
  if (IsInBuildOrUpgradeState()) CompleteUpgrade();
  if (level > GetLevel()) {
    SetLevel(level);
    TechTree::Instance().OnBuildingSetLevel(GetDatabaseID(), level);
  }
  CompleteRepair();
}

void SleepingShelter::ShowWhenSelected() {
  if (!ShowRepairMenu(false, "") && IsNotBeingBuilt() && !isOnPage(Page::CampStatus))
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}

void SleepingShelter::AddContextButtons(std::vector<ContextButton>& buttons) {
  constexpr int kKnownFromLevel = 2;
  Building::AddContextButtons(buttons);
  if (Economy::Instance().XpLevelTruncated() >= kKnownFromLevel && !isOnPage(Page::CampStatus))
    buttons.emplace_back("People", ContextButton::Icon::People, true);
}

void SleepingShelter::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "People") MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}
