#pragma once
#include "core/framework/CSVDatabase.h"
#include "world/Building.h"

// The heart of the camp: its flames show how the camp feels, and everybody can be called to it; work rests meanwhile.
class CampFire : public Building {
 public:
  static CampFire* GetInstance();  // the last one made, or null

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;
  void ExtractDBProperties() override;
  void AddContextButtons(std::vector<ContextButton>& buttons) override;
  void OnContextButton(const ContextButton& button) override;
  void OnBuildingMoved() override;
  bool RequireABuilderToArrive() const override { return false; }
  bool Harvest() override;
  void SetAssetRotation(float y) override;
  void ShowWhenSelected() override;

  // Is everybody called to the fire? Then work rests. No without a camp fire.
  static bool IsGathering();
  bool IsGatherAtFireEnabled() const { return m_GatherAtFireDesired; }
  void SetGatherAtFire(bool gather) { m_GatherAtFireDesired = gather; }

 private:
  void PlaceFlames();
  static Ref<CampFire> s_Instance;
  Ref<SceneObject> m_CampFireVFX;
  Vector3 m_CampFirePos{0};
  bool m_GatherAtFireAllowed = false, m_GatherAtFireDesired = false, m_CampFireEnabled = true;
};

// "Settings.CampFire": what the fire looks like at which wellbeing.
class CampFireDatabase : public CSVDatabase {
 public:
  struct CampFireLevel {
    std::string m_ID;
    int m_Index = 0;
    float m_MinWellBeing = 0;
    std::string m_ParticlePrefab, m_UIImage;
    float m_FlamesHeight = 0, m_FlamesVariance = 0, m_FlamesSideBySide = 0;
    int m_CharacterMood = 0;
  };
  static CampFireDatabase& Instance();
  void LoadDatabase();
  const CampFireLevel* GetLevelData(float wellbeing) const;  // null for an empty table

 private:
  void ParseRow(const CSVRow& entry) override;
  std::vector<CampFireLevel> m_Levels;
};
