// What workshops tell the villagers, the HUD and the context menu.
#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "economy/SettingsDatabase.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "screens/Pages.h"
#include "screens/TaskData.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/WorkInterface.h"

using Indicators = MenuLayerHUDProgressIndicators;

bool CraftingBuilding::HasInProgressAction() const {
  // A finished product outranks everything: while one waits to be collected this is false, even if
  // other slots are still working.
  return (Building::HasInProgressAction() || IsCrafting()) && !IsCraftingCompleted();
}

std::string CraftingBuilding::GetHarvestAction() const {
  // Names the first task in the list, which need not be the one due next. IsCrafting also ensures
  // that the list is not empty, as front() requires.
  return IsCrafting() ? m_CraftingTasks.front()->m_CraftingData->m_Id : "";
}

bool CraftingBuilding::Harvest() {
  // The building's own action goes first, so a tap that completes it leaves the finished product
  // for the next tap. The result is true even if there was nothing to collect.
  if (!Building::Harvest() && IsCraftingCompleted()) CompleteCrafting();
  return true;
}

// Opens the crafting panel, unless the repair panel opens first. A destroyed workshop with jobs, even finished ones,
// can still be opened: its villagers may be the only ones who could repair anything, and only the panel frees them.
void CraftingBuilding::ShowWhenSelected() {
  Building::ShowWhenSelected();
  if (GetHealthBarPercent() < 1 && !m_IsBeingRepaired) {
    // Any job in the list, finished or not, keeps a destroyed workshop usable. Suspended tasks do
    // not count, as they hold no villagers.
    const bool isUsable = !m_CraftingTasks.empty() || !m_IsDestroyed;
    if (ShowRepairMenu(!isUsable, isUsable ? "Crafting" : "")) return;
  }
  // A workshop that is still under construction has no crafting panel to offer.
  if (m_BuildState == eBuildState_Building) return;
  startPage(Page::Crafting, true);
}

// ---- overlays ----

bool CraftingBuilding::SetProgressBar(ProgressBar& bar) {
  // There is one bar for the whole building, so its own progress takes precedence over crafting. A
  // product waiting to be collected hides the crafting bar as well.
  if (Building::SetProgressBar(bar)) return true;
  const TaskPtr next = IsCraftingCompleted() ? nullptr : GetNextTaskToComplete();
  if (!next) return false;
  FillProgressBar(bar, next->m_TimeToComplete, next->GetTimeRemaining());
  showResource(bar, next->m_CraftingData->m_ProductId, &Economy::SetResourceIcon);
  return true;
}

void CraftingBuilding::SetHarvestItem(HarvestItem& item) {
  Building::SetHarvestItem(item);
  // Runs after the base class, so a finished product overrides what was filled in there.
  const TaskPtr task = GetFirstCompleteTask();
  if (!task) return;
  const CraftingData& recipe = *task->m_CraftingData;
  showResource(item, recipe.m_ProductId, &Economy::SetResourceIcon);
  // A full store does not hold up tools, so they keep the normal label.
  const bool isFull =
      Economy::Instance().IsStoreFull() && !SettingsDatabase::Instance().IsItemATool(recipe.m_ProductId);
  // Shows what is left after a partial collection: a reward of 5 with 2 already claimed reads 3.
  FillHarvestItem(item, std::to_string(recipe.m_RewardAmount - task->m_AlreadyClaimed),
                  isFull ? "StoreFull" : "CraftingCompleteContextLabel", HarvestItem::m_HarvestIconPosYWithNumber);
}

// ---- speed-ups, task menu and notifications ----

bool CraftingBuilding::SpeedUpCurrentTask() {
  if (Building::SpeedUpCurrentTask()) return true;
  if (!IsCrafting()) return false;
  // Both callbacks look up the shortest task anew, so the time shown and the task completed follow
  // the list as it is then, not as it was when the offer opened.
  Economy::Instance().SpeedUpTask(whileAlive(this, &CraftingBuilding::CompleteShortestTask),
                                  whileAlive(this, &CraftingBuilding::GetCraftingTimeLeft), "SpeedUpHarvesting");
  return true;
}

void CraftingBuilding::AddToTaskMenu(std::vector<TaskData>& taskList) {
  Building::AddToTaskMenu(taskList);
  for (const TaskPtr& task : m_CraftingTasks) {
    if (task->GetTimeRemaining() <= 0) continue;
    const std::string& product = task->m_CraftingData->m_ProductId;
    // The callbacks hold a shared pointer to the task, so the menu can still use them after
    // FinishCrafting has removed it from the list. Speeding up from here only ends the task; its
    // product still has to be collected.
    taskList.emplace_back(
        this, [task] { task->SpeedUp(); }, [task] { return task->GetTimeRemaining(); },
        Economy::Instance().GetHUDresourceIconPath(product), product, task->m_TimeToComplete);
  }
}

void CraftingBuilding::OnQueueLocalNotifications(const EventData& data) {
  Building::OnQueueLocalNotifications(data);
  // Finished tasks get no notification, because there is no later moment to announce.
  for (const TaskPtr& task : m_CraftingTasks)
    if (const std::string& product = task->m_CraftingData->m_ProductId; task->GetTimeRemaining() > 0)
      scheduleJobNotification(*task, "LNCraft", product, "LNCraft_" + product);
}

// ---- villagers ----

const CraftingTask* CraftingBuilding::FindTaskOf(const Person& person) const {
  for (const TaskPtr& task : m_CraftingTasks)
    if (IsAmong(task->m_Workers, person)) return task.get();
  return nullptr;
}

std::string CraftingBuilding::GetCurrentActionName(const Person& person) const {
  const CraftingTask* task = FindTaskOf(person);
  if (!task) return Building::GetCurrentActionName(person);
  // Any building whose id contains "Kitchen", with this capital letter, cooks; all others craft.
  const bool isKitchen = m_DatabaseID.find("Kitchen") != std::string::npos;
  return phraseWith(isKitchen ? "Action_Cooking" : "Action_Crafting", {phrase(task->m_CraftingData->m_ProductId)});
}

std::string CraftingBuilding::GetCurrentActionIcon(const Person& person) const {
  const CraftingTask* task = FindTaskOf(person);
  if (!task) return Building::GetCurrentActionIcon(person);
  const std::string& tool = task->m_CraftingData->m_ToolId;
  // Recipes without a tool show a hammer.
  return tool.empty() ? "HUDResourceIcon_Hammer.png" : Economy::Instance().GetHUDresourceIconPath(tool);
}
