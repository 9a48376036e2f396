#pragma once
#include <string>
#include <vector>

#include "core/shell/GameTable.h"

// The flames and the villagers' mood for each level of the camp's wellbeing.
class CampFireDatabase : public GameTable<CampFireDatabase> {
 public:
  static constexpr const char* kName = "Settings.CampFire";
  struct CampFireLevel {
    std::string m_ID;
    int m_Index = 0;           // the id as a number
    float m_MinWellBeing = 0;  // 0 to 100
    std::string m_ParticlePrefab, m_UIImage;
    float m_FlamesHeight = 0, m_FlamesVariance = 0, m_FlamesSideBySide = 0;
    int m_CharacterMood = 0;
  };

  // The last row whose minimum wellbeing is reached, or else the first row; null for an empty table.
  const CampFireLevel* GetLevelData(float wellbeing) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::vector<CampFireLevel> m_Levels;  // in ascending order of wellbeing
};
