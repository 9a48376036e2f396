#include "quests/types/QuestTypeBuild.h"

#include "core/shell/GameWorld.h"
#include "economy/TechTree.h"
#include "world/Building.h"

void QuestTypeBuild::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  m_TargetBuilding = data.m_ItemNeeded;
}

void QuestTypeBuild::Process() {
  QuestType::Process();
  if (m_State != Active || TechTree::Instance().GetBuildingCount(m_TargetBuilding) <= 0) return;
  const Building* building = GameWorld::GetInstance()->FindBuildingByID(m_TargetBuilding);
  if (building && !building->IsInBuildOrUpgradeState()) m_State = Complete;
}

std::string QuestTypeBuild::GetIconPath() const { return "SVG/PNG/BuildingRenders/" + m_TargetBuilding; }
