/*
 * Loads the camp's wellbeing levels row by row and picks the one that fits a given wellbeing.
 */
#include "world/CampFireDatabase.h"

void CampFireDatabase::ParseRow(const CSVRow& entry) {
  CampFireLevel level;
  level.m_ID = entry.GetString("ID");
  level.m_Index = entry.GetInteger("ID");
  level.m_MinWellBeing = entry.GetNumber("WellBeing");
  level.m_ParticlePrefab = entry.GetString("ParticlesPrefab");
  level.m_UIImage = entry.GetString("UIImage");
  level.m_FlamesHeight = entry.GetNumber("FlamesHeight");
  level.m_FlamesVariance = entry.GetNumber("FlamesVariance");
  level.m_FlamesSideBySide = entry.GetNumber("FlamesSideBySide");
  level.m_CharacterMood = entry.GetInteger("CharacterMood");
  // A row without an ID is dropped.
  if (!level.m_ID.empty()) m_Levels.push_back(std::move(level));
}

const CampFireDatabase::CampFireLevel* CampFireDatabase::GetLevelData(float wellbeing) const {
  if (m_Levels.empty()) return nullptr;
  const CampFireLevel* level = &m_Levels.front();
  // The scan runs to the end, so the last match wins: with minimums 0, 30 and 60, a wellbeing of
  // 45 gives the second row.
  for (const CampFireLevel& row : m_Levels)
    if (row.m_MinWellBeing <= wellbeing) level = &row;
  return level;
}
