#pragma once
#include <memory>
#include <vector>

#include "core/framework/config/GameConfig.h"
#include "villagers/work/CraftingDatabase.h"
#include "villagers/work/WorkClock.h"
#include "world/Building.h"

struct PopupData;

// One recipe in the making, with its own villager and clock.
class CraftingTask : public WorkClock {
 public:
  CraftingTask() = default;  // for loading
  CraftingTask(const CraftingData& data, PeopleManager::People workers);

  int GetTimeRemaining();  // below 0 once it is over
  bool IsWaitingToBeHarvested() { return GetTimeRemaining() <= 0; }
  void SpeedUp();
  void Serialize(Json& data) const;
  // False, and nobody works for it, when the recipe is not in the table any more.
  bool DeSerialize(const Json& data, Building& building);

  const CraftingData* m_CraftingData = nullptr;
  PeopleManager::People m_Workers;
  int m_AlreadyClaimed = 0;
};

// A workshop: it makes several things at once, one in each slot. What is finished waits until it is collected.
class CraftingBuilding : public Building {
 public:
  using TaskPtr = std::shared_ptr<CraftingTask>;

  void OnStart() override;
  void OnStep() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  // ---- slots: those of the level and those bought ----
  int CraftingSlotsUnlocked();
  int CraftingSlotsFree() { return CraftingSlotsUnlocked() - int(m_CraftingTasks.size()); }
  int CraftingSlotsPurcahsed() const { return m_CraftingSlotsPurchased; }
  bool HasRoomInQueue() { return CraftingSlotsFree() > 0; }
  bool CanPurchaseACraftingSlot() { return CraftingSlotsUnlocked() < GameConfig::MAX_CRAFTING_SLOTS; }
  int GetPremiumCostOfNextCraftingSlot();
  void PurchaseCraftingSlot();  // asks the player for confirmation
  void OnPurchaseCraftingSlot(const PopupData& data);

  // ---- tasks, in the order of their start ----
  const std::vector<TaskPtr>& GetCraftingTasks() const { return m_CraftingTasks; }
  void StartCrafting(const CraftingData& data, int numPeople);  // the recipe is paid for
  bool IsCrafting() const { return GetNextTaskToComplete() != nullptr; }
  bool IsCraftingCompleted() const { return GetFirstCompleteTask() != nullptr; }
  TaskPtr GetNextTaskToComplete() const;
  TaskPtr GetFirstCompleteTask() const;
  void CompleteCrafting();  // collects what is finished
  void CompleteShortestTask();
  int GetCraftingTimeLeft() const;
  void FinishCrafting(const TaskPtr& task);  // collected or cancelled: the slot and the villager are free again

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

  std::vector<TaskPtr> m_CraftingTasks;
  int m_CraftingSlotsPurchased = 0;
  bool m_CraftCompleteAlert = false;  // raised for what is finished now
};
