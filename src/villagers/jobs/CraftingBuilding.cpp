// The slots and tasks of workshops.
#include "villagers/jobs/CraftingBuilding.h"

#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/panels/MenuLayerHUDCrafting.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "screens/shop/PearlShortage.h"
#include "services/analytics/AnalyticsEvent.h"

// ---- one task ----

CraftingTask::CraftingTask(const CraftingData& data, PeopleManager::People workers)
    : m_CraftingData(&data), m_Workers(std::move(workers)) {
  // Takes the duration for the season in which the task is created; a later change of season
  // leaves it alone.
  m_TimeToComplete = data.TimeInSeconds();
  m_TimeLastUpdated = GameClock::GetGameTime();
}

int CraftingTask::GetTimeRemaining() {
  // With this cheat on, merely asking for the time finishes the task, so this getter can change
  // state.
  if (GameCheats::SKIP_CRAFTING_TIME) SpeedUp();
  return GetTimeLeft();
}

// Finishes the task without collecting it.
void CraftingTask::SpeedUp() { m_TimeElapsed = m_TimeToComplete + 1; }

void CraftingTask::Serialize(Json& data) const {
  data.Set("Duration", m_TimeToComplete);
  data.Set("Elapsed", m_TimeElapsed);
  data.Set("Updated", m_TimeLastUpdated);
  data.Set("Claimed", m_AlreadyClaimed);
  // Recipe and workers are stored as ids, which DeSerialize looks up again.
  data.Set("Recipe", m_CraftingData->m_Id);
  data.Set("Workers", Building::IdsOf(m_Workers));
}

bool CraftingTask::DeSerialize(const Json& data, Building& building) {
  m_CraftingData = CraftingDatabase::Instance().GetRecipeById(data["Recipe"].AsText());
  // Leaves before any villager is requested, so a missing recipe ties nobody up.
  if (!m_CraftingData) return false;
  constexpr auto kReason = PeopleManager::Person::eCrafting;
  const Json& ids = data["Workers"];
  // A suspended task has given up its villagers and needs replacements; any other task claims the
  // very ones it was saved with.
  auto workers =
      data["Suspended"].AsBool() ? building.ReplaceWorkers(ids, kReason) : building.RestoreWorkers(ids, kReason);
  if (!workers) return false;
  m_Workers = std::move(*workers);
  Restore(data["Duration"], data["Elapsed"], data["Updated"]);
  // A negative count would raise the amount still to be collected above the recipe's reward.
  m_AlreadyClaimed = std::max(data["Claimed"].AsInt(), 0);
  return true;
}

// ---- slots ----

int CraftingBuilding::CraftingSlotsUnlocked() {
  const EconomyLevelData* row = GetEconomyData();
  // Without a row for the level only purchased slots count. The cap applies to the sum of both
  // kinds.
  return std::min(m_CraftingSlotsPurchased + (row ? row->m_CraftingSlots : 0), GameConfig::MAX_CRAFTING_SLOTS);
}

int CraftingBuilding::GetPremiumCostOfNextCraftingSlot() {
  // The setting is numbered after the slot to be opened: with 2 slots unlocked it reads
  // CRAFTING_SLOT_PREMIUM_COST_3.
  return SettingsDatabase::Instance().GetIntSetting("CRAFTING_SLOT_PREMIUM_COST_" +
                                                    std::to_string(CraftingSlotsUnlocked() + 1));
}

bool CraftingBuilding::IsLastSlotOnItsWay() {
  const EconomyLevelData* row = IsInBuildOrUpgradeState() ? GetEconomyDataBuildTargetLevel() : nullptr;
  return row && m_CraftingSlotsPurchased + row->m_CraftingSlots >= GameConfig::MAX_CRAFTING_SLOTS;
}

// A repair may be running as well, which SpeedUpCurrentTask would offer first.
void CraftingBuilding::FinishUpgradeForSlot() {
  // The qualified call completes the building's own action. A plain Harvest() would run the
  // workshop's override, which may collect a finished product instead.
  if (HasUpgradeAction())
    Building::Harvest();
  else
    Economy::Instance().SpeedUpTask(whileAlive(this, &CraftingBuilding::ConfirmSpeedUpBuild),
                                    whileAlive(this, &CraftingBuilding::GetUpgradeTimeLeft), "SpeedUpUpgrade");
}

void CraftingBuilding::PurchaseCraftingSlot() {
  if (!CanPurchaseACraftingSlot()) return;
  if (IsLastSlotOnItsWay()) return FinishUpgradeForSlot();
  const int cost = GetPremiumCostOfNextCraftingSlot();
  // Only the button's label depends on the balance here; OnPurchaseCraftingSlot decides whether to
  // charge or to open the store.
  const std::string yes = Economy::Instance().Premium() < cost ? pearlStoreLabel("GenericStoreButton") : "Yes";
  queueQuestion("PurchaseCraftSlotTitle", phraseWith("PurchaseCraftSlotBlurb", {std::to_string(cost)}),
                {{"No"}, {yes, whileAlive(this, &CraftingBuilding::OnPurchaseCraftingSlot), PopupData::kGreenButton}});
}

void CraftingBuilding::OnPurchaseCraftingSlot(const PopupData&) {
  // The popup may have been open for a while, so the slot limit, the price and the balance are all
  // checked again.
  if (!CanPurchaseACraftingSlot()) return;
  Economy& economy = Economy::Instance();
  const int cost = GetPremiumCostOfNextCraftingSlot();
  if (economy.Premium() < cost) {
    startPage(Page::IAP);
    return;
  }
  // The price depends on the number of unlocked slots, so it must be read before the purchase
  // counter goes up.
  economy.SetPremium(economy.Premium() - cost);
  m_CraftingSlotsPurchased++;
  SaveDataDirty();
}

// ---- tasks ----

void CraftingBuilding::StartCrafting(const CraftingData& data, int numPeople) {
  GameWorld* world = GameWorld::GetInstance();
  // Suspended tasks take up room too, so a workshop with no visible work can still be full.
  if (!world || !HasRoomInQueue()) {
    Kiv::Debug::LogWarning("Attempted to assign a CraftingTask to a building with no queue slots");
    return;
  }
  const People workers = world->GetPeopleManager().AllocatePeople(numPeople, this, Person::eCrafting);
  const auto task = std::make_shared<CraftingTask>(data, workers);
  task->Start(data.TimeInSeconds(), GetProductionTimePenaltyRatio());
  m_CraftingTasks.push_back(task);
  // Rearms the alert, so that the next finished product is announced.
  m_CraftCompleteAlert = false;
  SaveDataDirty();

  AnalyticsEvent event("harvestStarted");
  event.SetParameter("itemName", data.m_ProductId);
  event.SetParameter("itemAmount", data.m_RewardAmount);
  event.SetParameter("itemType", "craft");
  // Reports the villagers actually allocated, which is not taken from numPeople.
  event.SetParameter("populationSent", int(workers.size()));
  for (size_t i = 0; i < data.m_Ingredients.size(); i++) {
    // Ingredients are numbered from 1, giving resource1Name, resource1Amount and so on. Unused
    // slots are sent as well, with an empty name.
    const std::string name = "resource" + std::to_string(i + 1);
    event.SetParameter((name + "Name").c_str(), data.m_Ingredients[i].id);
    event.SetParameter((name + "Amount").c_str(), data.m_Ingredients[i].quantity);
  }
  event.SetParameter("timeToComplete", data.TimeInSeconds());
  event.SetParameter("buildingName", m_DatabaseID);
  Analytics::Instance().RecordEvent(event);
}

void CraftingBuilding::OnStart() {
  Building::OnStart();
  m_ShowLabel = true;
}

void CraftingBuilding::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  // Tasks neither advance nor resume until the world is fully loaded.
  if (!world || !world->IsFullyLoaded()) return;
  Building::OnStep();
  // Comes before the loop so that a resumed task takes its first step in the same frame.
  ResumeTasks();
  for (const TaskPtr& task : m_CraftingTasks) task->Step(*this, task->m_Workers);
  // The flag limits the alert to one, however many steps the product waits. It is cleared by
  // StartCrafting and by loading.
  if (m_CraftCompleteAlert || !IsCraftingCompleted()) return;
  m_CraftCompleteAlert = true;
  GameAlertManager::Instance().AddAlert("Alert_CraftingComplete", this);
}

void CraftingBuilding::ResumeTasks() {
  // The predicate does the work itself: it tries to restore each saved task and moves it to the
  // running list on success. Those that fail stay as they were and are tried again on the next
  // step. A resumed task joins the end of the list, behind the tasks already there.
  std::erase_if(m_SuspendedTasks, [this](const Json& saved) {
    const auto task = std::make_shared<CraftingTask>();
    const bool goesOn = task->DeSerialize(saved, *this);
    if (goesOn) m_CraftingTasks.push_back(task);
    return goesOn;
  });
}

void CraftingBuilding::DiscardSuspendedTask() {
  if (m_SuspendedTasks.empty()) return;
  // Drops the saved entry for good and so frees its slot. No villager has to be released, because
  // a suspended task holds none.
  m_SuspendedTasks.erase(m_SuspendedTasks.begin());
  SaveDataDirty();
}

// Picks the unfinished task with the least time left; on a tie the earlier one in the list wins.
// With 40, 0, 25 and 25 seconds left it returns the third task. GetTimeRemaining comes first in
// the test so that the cheat has taken effect before times are compared.
CraftingBuilding::TaskPtr CraftingBuilding::GetNextTaskToComplete() const {
  TaskPtr next;
  for (const TaskPtr& task : m_CraftingTasks)
    if (task->GetTimeRemaining() > 0 && (!next || task->GetTimeLeft() < next->GetTimeLeft())) next = task;
  return next;
}

// Goes by list order, not by which task ended first.
CraftingBuilding::TaskPtr CraftingBuilding::GetFirstCompleteTask() const {
  for (const TaskPtr& task : m_CraftingTasks)
    if (task->IsWaitingToBeHarvested()) return task;
  return nullptr;
}

int CraftingBuilding::GetCraftingTimeLeft() const {
  const TaskPtr next = GetNextTaskToComplete();
  return next ? next->GetTimeRemaining() : 0;
}

void CraftingBuilding::CompleteCrafting() { Economy::Instance().HarvestCraftingTask(*this); }

// Confirms a speed-up. The task may have ended by itself meanwhile.
void CraftingBuilding::CompleteShortestTask() {
  const TaskPtr next = GetNextTaskToComplete();
  if (!next) return;
  next->Finish();
  CompleteCrafting();
}

void CraftingBuilding::FinishCrafting(const TaskPtr& task) {
  const auto found = std::find(m_CraftingTasks.begin(), m_CraftingTasks.end(), task);
  // A task that is no longer in the list is ignored, so a repeated call cannot damage the building
  // or release the villagers twice.
  if (found == m_CraftingTasks.end()) return;
  const TaskPtr finished = *found;  // `task` may refer to the list entry that is erased below
  const float perSecond = SettingsDatabase::Instance().GetFloatSetting("CraftBuildingDamagePerSecondOfUse");
  // Wear grows with the recipe's duration and the production penalty. At 0.01 per second, a
  // penalty of 0.5 and 600 seconds, the damage is 0.01 * 1.5 * 600 = 9. The duration is that of
  // the season at this moment, and a sped-up task wears the building as much as one that ran its
  // full time.
  ApplyDamage(perSecond * (1 + GetProductionTimePenaltyRatio()) * float(finished->m_CraftingData->TimeInSeconds()));
  for (const PersonPtr& worker : finished->m_Workers) worker->DeAllocate();
  m_CraftingTasks.erase(found);
  SaveDataDirty();
  MenuLayerHUDCrafting::TagRefreshNeeded();
}

// ---- saving ----

void CraftingBuilding::Serialize(Json& data) {
  data.Set("CSlots", m_CraftingSlotsPurchased);
  if (m_CraftingTasks.empty() && m_SuspendedTasks.empty()) return;
  Json tasks = Json::Array();
  for (const TaskPtr& task : m_CraftingTasks) {
    Json entry = Json::Object();
    task->Serialize(entry);
    tasks.Add(std::move(entry));
  }
  // Suspended entries are written as they were loaded, so data of an unknown recipe survives any
  // number of saves.
  for (const Json& saved : m_SuspendedTasks) tasks.Add(saved);
  data.Set("CTasks", std::move(tasks));
}

// The first step adds the time since the save to each task.
void CraftingBuilding::DeSerialize(const Json& data) {
  Building::DeSerialize(data);
  m_CraftCompleteAlert = false;
  m_CraftingSlotsPurchased = data["CSlots"].AsInt(m_CraftingSlotsPurchased);
  // Both lists are emptied first, so loading replaces the tasks instead of adding to them.
  m_CraftingTasks.clear();
  m_SuspendedTasks.clear();
  // Each entry ends in one of three ways: it is restored at once, it is kept as suspended, or,
  // without a recipe id, it is dropped. Marking the kept copy as suspended makes the later attempt
  // ask for replacement villagers, as the former ones are not reserved for it.
  for (const auto& [name, entry] : data["CTasks"].Members()) {
    const auto task = std::make_shared<CraftingTask>();
    // A suspended task waits for the first step, when all other jobs have their villagers.
    if (!entry["Suspended"].AsBool() && task->DeSerialize(entry, *this))
      m_CraftingTasks.push_back(task);
    else if (entry.Has("Recipe"))
      m_SuspendedTasks.push_back(Json(entry).Set("Suspended", true));
  }
}
