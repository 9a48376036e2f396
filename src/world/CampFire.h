#pragma once
#include "world/Building.h"

// The heart of the camp. Its flames show how the camp feels; selected, it opens the quest board. Everybody can be
// called to it: all work rests meanwhile, and a storm is over sooner.
class CampFire : public Building {
 public:
  static CampFire* GetInstance();  // the last one made, or null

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

  // Is everybody called to the fire? No without a camp fire.
  static bool IsGathering();
  bool IsGatherAtFireEnabled() const { return m_GatherAtFireDesired; }
  void SetGatherAtFire(bool gather) { m_GatherAtFireDesired = gather, m_WasCalledByPlayer = false; }

 private:
  void PlaceFlames();
  void ProcessGathering();

  static Ref<CampFire> s_Instance;
  Ref<SceneObject> m_CampFireVFX;
  Vector3 m_CampFirePos{0};            // of the flames, as long as the body is not turned
  bool m_GatherAtFireAllowed = false;  // by the player: in a storm
  bool m_GatherAtFireDesired = false;
  bool m_WasCalledByPlayer = false;  // only such a gathering ends with the storm
  bool m_CampFireEnabled = true;     // the flames are shown
};
