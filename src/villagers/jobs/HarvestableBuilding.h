#pragma once
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/WorkClock.h"
#include "world/Building.h"

// A building where villagers harvest: a field, the forest, a water source or a fishing spot. The player chooses the
// harvest action and the size of the crew. The job's time runs once a worker has arrived, and at its end each worker
// carries a share of the yield to the store house.
//
// A saved job whose action is missing from the table is suspended: it is saved again unchanged and allows no other job,
// but its villagers are free. It goes on when the action is back.
class HarvestableBuilding : public Building {
 public:
  using Actions = HarvestDatabase::Actions;

  void OnStep() override;
  void ExtractDBProperties() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  // ---- the job ----
  // Starts the action that was chosen in the context menu. The crew must be allocated to this building and the cost
  // paid.
  void StartHarvesting(const People& people);
  virtual void FinishHarvesting();
  void CompleteHarvest();  // finishes the job at once, for a paid speed-up
  void CancelHarvesting();
  virtual bool IsHarvestingAllowed() const { return m_BuildState == eBuildState_Idle; }
  bool IsSuspended() const { return !m_SuspendedJob.IsMissing(); }
  // The actions that the context menu offers, one for each resource.
  virtual Actions GetFilteredHarvestActions();

  bool IsHarvesting() const { return m_HarvestAction && !m_HarvestClock.IsOver(); }
  bool IsHarvestingComplete() const { return m_HarvestAction && m_HarvestClock.IsOver(); }
  int GetHarvestTimeLeft() const { return m_HarvestAction ? std::max(m_HarvestClock.GetTimeLeft(), 0) : 0; }
  float GetHarvestTimeRatio() const { return m_HarvestAction ? m_HarvestClock.GetRatio() : 1; }
  const HarvestAction* GetRunningAction() const { return m_HarvestAction; }  // null without a job
  const std::string& GetDesiredHarvestAction() const { return m_DesiredHarvestAction; }
  int HarvestClaimed() const { return m_HarvestClaimed; }
  void SetHarvestClaimed(int amount) { m_HarvestClaimed = amount; }

  // ---- for the villagers ----
  Vector3 GetLocationForAIToVisit() override;
  AnimationMappings::AnimationID GetAIInteractionAnimation(const Person& person) const override;
  std::string GetCurrentActionName(const Person& person) const override;
  std::string GetCurrentActionIcon(const Person& person) const override;

  // ---- for the interface ----
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void ShowWhenSelected() override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  bool HasInProgressAction() const override { return Building::HasInProgressAction() || IsHarvesting(); }
  std::string GetHarvestAction() const override { return m_HarvestAction ? m_HarvestAction->ActionId() : ""; }
  bool SpeedUpCurrentTask() override;
  bool SetProgressBar(ProgressBar& bar) override;
  void SetHarvestItem(HarvestItem& item) override;
  void AddToTaskMenu(std::vector<TaskData>& taskList) override;
  void OnQueueLocalNotifications(const EventData& data) override;
  int WorkersAllocated() const override { return int(m_HarvestWorkers.size()) + Building::WorkersAllocated(); }
  bool ShouldApplyProductionPenaltyWhenDamaged() const override { return true; }

 protected:
  // The resource of the season in which the job began, even if the season has changed since.
  const std::string& GetJobResource() const { return m_HarvestAction->GetResourceId(m_SeasonHarvestActionStarted); }
  const std::string& GetJobTool() const { return m_HarvestAction->GetToolId(m_SeasonHarvestActionStarted); }

 private:
  void RestoreJob(const Json& data, People workers);
  void ResumeJob();
  int GetYield() const;
  void ApplyWear();
  void HandOutYield(const std::string& resource, int amount);
  void EndJob();
  void UpdateCropAsset();
  void ShowCropAsset(int stage);
  void DestroyCropAsset();

  const HarvestAction* m_HarvestAction = nullptr;  // null without a job
  std::string m_DesiredHarvestAction;              // chosen in the context menu, but not started yet
  Season m_SeasonHarvestActionStarted = Season::eUnknown;
  WorkClock m_HarvestClock;
  int m_HarvestClaimed = 0;  // the yield of the last finished job; 0 while one runs
  People m_HarvestWorkers;
  Json m_SuspendedJob;  // its members of the building's save data

  int m_CurrentCropAssetStage = -1;  // 1 to 3 while a crop is shown
  Ref<SceneObject> m_CropAsset;
};

// A stream or a well, where villagers fill buckets.
class WaterSource : public HarvestableBuilding {
 public:
  void FinishHarvesting() override;
  AnimationMappings::AnimationID GetAIInteractionAnimation(const Person& person) const override;
};

// The edge of the forest. The tutorial unlocks its actions.
class ForestEntryPoint : public HarvestableBuilding {
 public:
  Actions GetFilteredHarvestActions() override;
  AnimationMappings::AnimationID GetAIInteractionAnimation(const Person& person) const override;
};
