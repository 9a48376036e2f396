// What harvest buildings tell the villagers, the HUD and the context menu.
#include "Kiv/Menus/MenuRoot.h"
#include "economy/EconomyDatabase.h"
#include "economy/StatsManager.h"
#include "engine/base/Random.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/TaskData.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "villagers/jobs/WorkInterface.h"

using Indicators = MenuLayerHUDProgressIndicators;

static bool isField(const Building& building) { return building.GetBuildingType() == "Field"; }

// ---- villagers ----

// In a field, villagers stand among the crops.
Vector3 HarvestableBuilding::GetLocationForAIToVisit() {
  if (!isField(*this)) return Building::GetLocationForAIToVisit();
  const Vector2 reach = m_GridSize * 0.3f;
  const float x = Random::Range(-reach.x, reach.x), z = Random::Range(-reach.y, reach.y);
  return GetPosition() + Vector3(x, 0, z);
}

AnimationMappings::AnimationID HarvestableBuilding::GetAIInteractionAnimation(const Person& person) const {
  if (!IsHarvesting()) return Building::GetAIInteractionAnimation(person);
  if (isField(*this))
    return GetJobTool() == "Scythe" ? AnimationMappings::Interact_WithScythe : AnimationMappings::Interact_WithSpade;
  const bool isRock = m_DatabaseID.find("Rocks") != std::string::npos;
  return isRock ? AnimationMappings::Interact_Build2 : AnimationMappings::Interact;
}

std::string HarvestableBuilding::GetCurrentActionName(const Person& person) const {
  if (!m_HarvestAction || !IsAmong(m_HarvestWorkers, person)) return Building::GetCurrentActionName(person);
  const std::string& resource = GetJobResource();
  const std::string own = phrase("Action_Harvest" + resource, "");
  return own.empty() ? phraseWith("Action_Harvesting", {phrase(resource)}) : own;
}

std::string HarvestableBuilding::GetCurrentActionIcon(const Person& person) const {
  if (!m_HarvestAction || !IsAmong(m_HarvestWorkers, person)) return Building::GetCurrentActionIcon(person);
  return Economy::Instance().GetHUDresourceIconPath(GetJobTool().empty() ? GetJobResource() : GetJobTool());
}

// ---- context menu ----

void HarvestableBuilding::AddContextButtons(std::vector<ContextButton>& buttons) {
  Building::AddContextButtons(buttons);
  if (m_BuildState == eBuildState_Building || !GetEconomyData()) return;
  if (IsHarvesting() || IsSuspended()) {
    buttons.emplace_back("CancelHarvest", ContextButton::Icon::Cross, true);
    return;
  }
  if (!IsHarvestingAllowed() || !QuestManager::Instance().GetElementVisibility(UIElement::eContext_Harvest)) return;
  for (const HarvestAction* action : GetFilteredHarvestActions()) {
    const std::string& resource = action->GetResourceId(Season::eUnknown);
    buttons.emplace_back(action->ActionId(), Economy::Instance().GetHUDresourceIconPath(resource), false, false, true);
    buttons.back().m_Title = resource;
  }
}

void HarvestableBuilding::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "CancelHarvest") {
    CancelHarvesting();
    StatsManager::Instance().OnWellBeingEvent(StatsManager::eProductionCancelled);
    return;
  }
  if (m_IsDestroyed) {
    ShowRepairMenu(true, "");
    return;
  }
  const EconomyLevelData* row = GetEconomyData();
  if (!row) return;
  for (const HarvestAction* action : row->m_HarvestActions)
    if (action && action->ActionId() == button.m_ID) {
      m_DesiredHarvestAction = button.m_ID;
      startPage(Page::Harvest);
    }
}

void HarvestableBuilding::ShowWhenSelected() {
  Building::ShowWhenSelected();
  if (GetHealthBarPercent() < 1 && !m_IsBeingRepaired) ShowRepairMenu(m_IsDestroyed, "");
}

// ---- overlays ----

bool HarvestableBuilding::SetProgressBar(ProgressBar& bar) {
  if (Building::SetProgressBar(bar)) return true;
  if (!IsHarvesting()) return false;
  FillProgressBar(bar, m_HarvestClock.m_TimeToComplete, GetHarvestTimeLeft());
  showResource(bar, GetJobResource(), &Economy::SetHUDResourceIcon);
  return true;
}

void HarvestableBuilding::SetHarvestItem(HarvestItem& item) {
  Building::SetHarvestItem(item);
  if (!IsHarvestingComplete()) return;
  showResource(item, GetJobResource(), &Economy::SetHUDResourceIcon);
  FillHarvestItem(item, std::to_string(GetYield() - m_HarvestClaimed),
                  Economy::Instance().IsStoreFull() ? "StoreFull" : "HarvestCompleteContextLabel",
                  HarvestItem::m_HarvestIconPosYWithNumber);
}

// ---- speed-ups, task menu and notifications ----

bool HarvestableBuilding::SpeedUpCurrentTask() {
  if (Building::SpeedUpCurrentTask()) return true;
  if (!IsHarvesting()) return false;
  Economy::Instance().SpeedUpTask(whileAlive(this, &HarvestableBuilding::CompleteHarvest),
                                  whileAlive(this, &HarvestableBuilding::GetHarvestTimeLeft), "SpeedUpHarvesting");
  return true;
}

void HarvestableBuilding::AddToTaskMenu(std::vector<TaskData>& taskList) {
  Building::AddToTaskMenu(taskList);
  if (!IsHarvesting()) return;
  const std::string& resource = GetJobResource();
  taskList.emplace_back(this, whileAlive(this, &HarvestableBuilding::CompleteHarvest),
                        whileAlive(this, &HarvestableBuilding::GetHarvestTimeLeft),
                        Economy::Instance().GetHUDresourceIconPath(resource), resource,
                        m_HarvestClock.m_TimeToComplete);
}

void HarvestableBuilding::OnQueueLocalNotifications(const EventData& data) {
  Building::OnQueueLocalNotifications(data);
  if (!IsHarvesting()) return;
  scheduleJobNotification(m_HarvestClock, "LNHarvest", GetJobResource(), "LNHarvest" + GetJobResource());
}
