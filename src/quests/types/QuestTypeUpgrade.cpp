#include "quests/types/QuestTypeUpgrade.h"

#include "economy/TechTree.h"

void QuestTypeUpgrade::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  const QuestData::UpgradeTarget target = data.GetUpgradeTarget().value();  // checked when the table was read
  m_TargetBuilding = target.building;
  m_TargtLevel = target.level;
}

void QuestTypeUpgrade::Process() {
  QuestType::Process();
  if (m_State == Active && TechTree::Instance().GetBuildingPeakLevel(m_TargetBuilding) >= m_TargtLevel)
    m_State = Complete;
}

std::string QuestTypeUpgrade::GetIconPath() const { return "SVG/PNG/BuildingRenders/" + m_TargetBuilding; }
