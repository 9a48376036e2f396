#pragma once
#include "villagers/jobs/ScavengeDatabase.h"
#include "villagers/jobs/WorkClock.h"
#include "world/Building.h"

// An object on the island that can be searched. One villager searches it for a while and carries one reward to the
// store house; then the object disappears.
class ScavengableBuilding : public Building {
 public:
  static int ScavengableCount() { return s_count; }

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;
  using Building::Serialize;
  void Serialize(Json& data) override;
  void DeSerialize(const Json& data) override;

  // ---- the job ----
  bool IsScavenging() const { return HasJob() && !m_ScavengeClock.IsOver(); }
  bool IsScavengingComplete() const { return HasJob() && m_ScavengeClock.IsOver(); }
  int GetScavengingTimeLeft() const { return HasJob() ? std::max(m_ScavengeClock.GetTimeLeft(), 0) : 0; }
  void CompleteScavenging();  // hands out the reward and removes the object
  const ScavengeRewardData* GetScavengeRewardData() const { return m_ScavengeData; }
  const std::string& ScavengeReward() const { return m_ScavengeReward; }  // "" without a job
  int ScavengeClaimed() const { return m_ScavengeClaimed; }
  void SetScavengeClaimed(int amount) { m_ScavengeClaimed = amount; }

  // ---- for villagers and interface ----
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  float GetContextMenuYOffset() const override { return HasInProgressAction() ? 50.f : 220.f; }
  bool HasInProgressAction() const override { return Building::HasInProgressAction() || IsScavenging(); }
  void AddBuildCompleteAlert() override {}
  bool HasHarvestAction() const override { return Building::HasHarvestAction() || IsScavengingComplete(); }
  bool Harvest() override;
  bool SpeedUpCurrentTask() override;
  bool SetProgressBar(ProgressBar& bar) override;
  void SetHarvestItem(HarvestItem& item) override;
  void AddToTaskMenu(std::vector<TaskData>& taskList) override;
  AnimationMappings::AnimationID GetAIInteractionAnimation(const Person& person) const override;
  std::string GetCurrentActionName(const Person& person) const override;
  std::string GetCurrentActionIcon(const Person& person) const override;

 private:
  bool HasJob() const { return !m_ScavengeReward.empty(); }
  void StartScavenging();
  void AddCompleteAlert() const;

  static int s_count;
  bool m_Counted = false;
  const ScavengeRewardData* m_ScavengeData = nullptr;
  std::string m_ScavengeReward;  // resource id
  WorkClock m_ScavengeClock;
  int m_ScavengeClaimed = 0;
  People m_Scavengers;
  bool m_AlertShown = false;
};
