#pragma once
#include <memory>
#include <vector>

#include "core/framework/config/GameConfig.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/WorkClock.h"
#include "world/Building.h"

struct PopupData;

// A recipe in production, with a villager and a clock of its own.
class CraftingTask : public WorkClock {
 public:
  CraftingTask() = default;  // to be filled by DeSerialize
  CraftingTask(const CraftingData& data, People workers);

  int GetTimeRemaining();  // in seconds; negative once it is over
  bool IsWaitingToBeHarvested() { return GetTimeRemaining() <= 0; }
  void SpeedUp();
  void Serialize(Json& data) const;
  // Returns false when the task must stay suspended: its recipe is missing from the table, or its villagers have been
  // released and there is no free one yet.
  bool DeSerialize(const Json& data, Building& building);

  const CraftingData* m_CraftingData = nullptr;
  People m_Workers;
  int m_AlreadyClaimed = 0;
};

// A workshop. It makes one product in each of its slots at the same time, and keeps finished products until the player
// collects them.
//
// A saved task whose recipe is missing from the table is suspended: it is saved again unchanged and keeps its slot, but
// its villager is free. It goes on when the recipe is back.
class CraftingBuilding : public Building {
 public:
  using TaskPtr = std::shared_ptr<CraftingTask>;

  void OnStart() override;
  void OnStep() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  // ---- slots: some come with the building's level, others are bought ----
  int CraftingSlotsUnlocked();
  int CraftingSlotsFree() { return CraftingSlotsUnlocked() - int(m_CraftingTasks.size() + m_SuspendedTasks.size()); }
  int CraftingSlotsPurcahsed() const { return m_CraftingSlotsPurchased; }
  bool HasRoomInQueue() { return CraftingSlotsFree() > 0; }
  bool CanPurchaseACraftingSlot() { return CraftingSlotsUnlocked() < GameConfig::MAX_CRAFTING_SLOTS; }
  // Whether the running upgrade opens the last slot. A slot that is bought meanwhile would then bring nothing.
  bool IsLastSlotOnItsWay();
  int GetPremiumCostOfNextCraftingSlot();
  void PurchaseCraftingSlot();  // asks for confirmation, or offers to speed up an upgrade that brings the slot
  void OnPurchaseCraftingSlot(const PopupData& data);

  // ---- tasks, in the order of their start ----
  const std::vector<TaskPtr>& GetCraftingTasks() const { return m_CraftingTasks; }
  size_t CountSuspendedTasks() const { return m_SuspendedTasks.size(); }
  void DiscardSuspendedTask();                                  // the first one
  void StartCrafting(const CraftingData& data, int numPeople);  // the recipe's cost must be paid
  bool IsCrafting() const { return GetNextTaskToComplete() != nullptr; }
  bool IsCraftingCompleted() const { return GetFirstCompleteTask() != nullptr; }
  TaskPtr GetNextTaskToComplete() const;
  TaskPtr GetFirstCompleteTask() const;
  void CompleteCrafting();  // collects the first finished task
  void CompleteShortestTask();
  int GetCraftingTimeLeft() const;
  void FinishCrafting(const TaskPtr& task);  // after collecting or cancelling; frees the slot and the villager

  // ---- for villagers and interface ----
  void ShowWhenSelected() override;
  bool HasInProgressAction() const override;
  bool HasSpeedUpContextAction() const override { return Building::HasInProgressAction(); }
  bool HasHarvestAction() const override { return Building::HasHarvestAction() || IsCraftingCompleted(); }
  std::string GetHarvestAction() const override;
  bool SpeedUpCurrentTask() override;
  bool Harvest() override;
  void SetHarvestItem(HarvestItem& item) override;
  bool SetProgressBar(ProgressBar& bar) override;
  void AddToTaskMenu(std::vector<TaskData>& taskList) override;
  void OnQueueLocalNotifications(const EventData& data) override;
  std::string GetCurrentActionName(const Person& person) const override;
  std::string GetCurrentActionIcon(const Person& person) const override;
  bool ShouldApplyProductionPenaltyWhenDamaged() const override { return true; }

 private:
  const CraftingTask* FindTaskOf(const Person& person) const;
  void ResumeTasks();
  void FinishUpgradeForSlot();

  std::vector<TaskPtr> m_CraftingTasks;
  std::vector<Json> m_SuspendedTasks;  // as they were saved
  int m_CraftingSlotsPurchased = 0;
  bool m_CraftCompleteAlert = false;  // already shown since the last start
};
