#pragma once
#include "villagers/jobs/HarvestableBuilding.h"

// A spot in the sea where a crew fishes from the boat. It is visible only while the season offers a catch. Only one
// fishing job can run at a time.
class FishingSpot : public HarvestableBuilding {
 public:
  static FishingSpot* GetActiveFishingSpot();  // the one with a running job; null without any
  static const std::vector<Ref<FishingSpot>>& GetAllFishingSpots() { return s_FishingSpots; }

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;
  void DeSerialize(const Json& data) override;

  bool IsSpotEnabled() const { return m_SpotEnabled; }
  void SetSpotEnabled(bool enabled) { m_SpotEnabled = enabled; }
  bool IsHarvestingAllowed() const override;
  bool CanBeSelected() const override;
  void ShowRanderAsset(bool show) override { HarvestableBuilding::ShowRanderAsset(show && m_SpotEnabled); }

  Vector3 GetEntryPointPosition() const override;  // the boat's position
  Vector3 GetLocationForAIToVisit() override;      // on the beach near the boat

 private:
  void UpdateFishEffect();

  Ref<SceneObject> m_FishVFX;
  bool m_SpotEnabled = true;
  float m_UpdateTimer = 0.5f;  // seconds until the next check of what the season offers
  static std::vector<Ref<FishingSpot>> s_FishingSpots;
};
