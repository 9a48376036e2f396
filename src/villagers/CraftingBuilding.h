/*
 * Declares a workshop that runs several recipes side by side. The building owns a list of tasks,
 * and each task carries its own recipe, workers and clock, so a later one may finish before an
 * earlier one. A task takes up a slot for as long as it is in the list, also when it is finished
 * and waits to be collected.
 */
#pragma once
#include <memory>
#include <vector>

#include "villagers/CraftingDatabase.h"
#include "world/Building.h"

// One recipe in the making, with its own villager and clock.
class CraftingTask {
 public:
  // Leaves m_CraftingData null, so DeSerialize has to fill the task before its recipe is used.
  CraftingTask() = default;  // for loading
  CraftingTask(const CraftingData& data, PeopleManager::People workers);

  int GetTimeRemaining();  // below 0 once it is over
  bool IsWaitingToBeHarvested();
  // Goes one past the full time because a task is over below 0, not at 0: with 60 to complete,
  // elapsed becomes 61 and 60 - 61 leaves -1.
  void SpeedUp() { m_TimeElapsed = m_TimeToComplete + 1; }
  void Serialize(Json& data) const;
  void DeSerialize(const Json& data, const Ref<Building>& building);

  // Not owned: the recipe must outlive the task.
  const CraftingData* m_CraftingData = nullptr;
  PeopleManager::People m_Workers;
  int m_AlreadyClaimed = 0;
  int m_TimeToComplete = 0, m_TimeElapsed = 0;
  int64_t m_TimeLastUpdated = 0;
  bool m_AWorkerHasArrived = true;
};

// A workshop: it makes several things at once, one in each slot. What is finished waits until it is collected.
class CraftingBuilding : public Building {
 public:
  using TaskPtr = std::shared_ptr<CraftingTask>;
  static constexpr int kMostSlots = 4;

  void OnStart() override;
  void OnStep() override;
  void AddToTaskMenu(std::vector<MenuLayerTaskMenu::TaskData>& taskList) override;
  bool HasSpeedUpContextAction() const override;
  bool HasInProgressAction() const override;
  bool HasHarvestAction() const override;
  std::string GetHarvestAction() const override;
  bool SpeedUpCurrentTask() override;
  void SetHarvestItem(MenuLayerHUDProgressIndicators::HarvestItem& item) override;
  bool SetProgressBar(MenuLayerHUDProgressIndicators::ProgressBar& bar) override;
  bool Harvest() override;
  using Building::Serialize;
  // Overriding one overload would hide the others of the base class, hence the using declaration
  // above.
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;
  void ShowWhenSelected() override;
  bool ShouldApplyProductionPenaltyWhenDamaged() const override { return true; }
  void OnQueueLocalNotifications(const EventData& data) override;
  std::string GetCurrentActionName(const Person& person) const override;
  std::string GetCurrentActionIcon(const Person& person) const override;

  // ---- slots ----
  int CraftingSlotsUnlocked();
  // Can drop below 0 when there are more tasks than slots: 2 unlocked and 3 tasks give -1, which
  // HasRoomInQueue treats as full.
  int CraftingSlotsFree() { return CraftingSlotsUnlocked() - int(m_CraftingTasks.size()); }
  int CraftingSlotsPurcahsed() const { return m_CraftingSlotsPurchased; }
  bool HasRoomInQueue() { return CraftingSlotsFree() > 0; }
  // Compares the unlocked count, not just the purchased one: at 3 another can be bought, at 4
  // none.
  bool CanPurchaseACraftingSlot() { return CraftingSlotsUnlocked() < kMostSlots; }
  int GetPremiumCostOfNextCraftingSlot();
  void PurchaseCraftingSlot();
  void OnPurchaseCraftingSlot(const MenuLayerGenericPopup::PopupData& data);

  // ---- tasks ----
  const std::vector<TaskPtr>& GetCraftingTasks() const { return m_CraftingTasks; }
  void StartCrafting(const CraftingData& data, int numPeople);
  bool IsCrafting() const;
  bool IsCraftingCompleted() const;
  // Shared ownership keeps the returned task alive for the caller even after the building has
  // dropped it from its list.
  TaskPtr GetNextTaskToComplete() const;
  TaskPtr GetFirstCompleteTask() const;
  void CompleteCrafting();
  void CompleteShortestTask();
  int GetCraftingTimeLeft() const;
  void FinishCrafting(const TaskPtr& task);  // all of it is collected

 private:
  void StepTasks();
  std::vector<TaskPtr> m_CraftingTasks;
  int m_CraftingSlotsPurchased = 0;
  bool m_CraftCompleteAlert = false;
};
