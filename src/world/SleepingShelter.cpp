#include "world/SleepingShelter.h"

#include "economy/Economy.h"
#include "screens/HUDPanels.h"

Ref<SleepingShelter> SleepingShelter::s_Instance;
SleepingShelter* SleepingShelter::GetInstance() { return s_Instance.Get(); }

void SleepingShelter::OnStart() {
  WarnOfAnother(GetInstance(), "SleepingShelters");
  s_Instance = this;
  m_ShowLabel = true;
  Building::OnStart();
}

void SleepingShelter::ShowWhenSelected() {
  if (!ShowRepairMenu(false, "") && IsNotBeingBuilt() && !IsOnPage("CampStatus"))
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}

void SleepingShelter::AddContextButtons(std::vector<ContextButton>& buttons) {
  constexpr int kKnownFromLevel = 2;
  Building::AddContextButtons(buttons);
  if (Economy::Instance().XpLevelTruncated() >= kKnownFromLevel && !IsOnPage("CampStatus"))
    buttons.emplace_back("People", ContextButton::Icon::People, true);
}

void SleepingShelter::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "People") MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::ePeople);
}
