#pragma once
#include "villagers/work/HarvestableBuilding.h"

// A place in the sea where fish are caught from the boat. It shows itself only while there is something to catch, and
// one crew at a time can be out.
class FishingSpot : public HarvestableBuilding {
 public:
  static FishingSpot* GetActiveFishingSpot();  // where they fish or are about to; null when nobody does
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

  Vector3 GetEntryPointPosition() const override;  // the boat
  Vector3 GetLocationForAIToVisit() override;      // on the beach, where they wait for it

 private:
  void UpdateFishEffect();

  Ref<SceneObject> m_FishVFX;
  bool m_SpotEnabled = true;
  float m_UpdateTimer = 0.5f;  // seconds until the next check of what the season offers
  static std::vector<Ref<FishingSpot>> s_FishingSpots;
};
