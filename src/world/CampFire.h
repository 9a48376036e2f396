#pragma once
#include "world/Building.h"

// The camp fire. Its flames show the camp's wellbeing, and selecting it opens the quest board. Villagers can be called
// to gather at it, which pauses all work and shortens a storm.
class CampFire : public Building {
 public:
  static CampFire* GetInstance();  // the newest one, or null

  void OnStart() override;
  void OnStep() override;
  void ExtractDBProperties() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void OnBuildingMoved() override;
  bool RequireABuilderToArrive() const override { return false; }
  bool Harvest() override;
  void SetAssetRotation(float y) override;
  void ShowWhenSelected() override;

  // Whether the villagers are gathered at the camp fire; false without one.
  static bool IsGathering();
  bool IsGatherAtFireEnabled() const { return m_GatherAtFireDesired; }
  void SetGatherAtFire(bool gather) { m_GatherAtFireDesired = gather, m_WasCalledByPlayer = false; }

 private:
  void PlaceFlames();
  void ProcessGathering();

  static Ref<CampFire> s_Instance;
  Ref<SceneObject> m_CampFireVFX;
  Vector3 m_CampFirePos{0};            // the position of the flames while the model is not rotated
  bool m_GatherAtFireAllowed = false;  // the context menu offers the gathering
  bool m_GatherAtFireDesired = false;  // the villagers are gathered
  bool m_WasCalledByPlayer = false;    // such a gathering ends with the storm; the tutorial ends its own
  bool m_CampFireEnabled = true;       // the flames are visible
};
