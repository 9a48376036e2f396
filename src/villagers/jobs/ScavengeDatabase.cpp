#include "villagers/jobs/ScavengeDatabase.h"

#include "core/framework/debug/Debug.h"
#include "economy/Economy.h"
#include "engine/base/Random.h"

void ScavengeDatabase::ParseRow(const CSVRow& entry) {
  ScavengeRewardData data;
  data.m_PrizeId = entry.GetString("PrizeID");
  data.m_BuildingId = entry.GetString("BuildingID");
  data.m_MinXp = entry.GetInteger("XPLevelMin");
  data.m_MaxXp = entry.GetInteger("XPLevelMax");
  data.m_Weighting = entry.GetNumber("Weighting");
  data.m_BiasWeighting = entry.GetNumber("NotOwnedBias");
  data.m_Reward = entry.GetString("Resource");
  if (!m_ScavangeDataById.Add(data.m_PrizeId, data)) {
    Kiv::Debug::LogError("Prize ", data.m_PrizeId, " is listed twice; only the first row is used.");
    return;
  }
  m_ScavengeDataByBuilding[data.m_BuildingId].push_back(m_ScavangeDataById.Find(data.m_PrizeId));
}

ScavengeDatabase::Rewards ScavengeDatabase::GetAllRewardsForLevel(int level) const {
  Rewards found;
  for (const auto& [id, data] : m_ScavangeDataById)
    if (data.IsForLevel(level)) found.push_back(&data);
  return found;
}

const ScavengeRewardData* ScavengeDatabase::GetRandomRewardForLevel(std::string_view buildingId, int level) const {
  const Rewards* rows = m_ScavengeDataByBuilding.Find(buildingId);
  if (!rows) return nullptr;
  const auto weigh = [](const ScavengeRewardData& data) {
    const bool isOwned = Economy::Instance().GetResourceAmount(data.m_Reward) > 0;
    return data.m_BiasWeighting > 0 && !isOwned ? data.m_BiasWeighting : data.m_Weighting;
  };
  float sum = 0;
  for (const auto* data : *rows)
    if (data->IsForLevel(level)) sum += weigh(*data);
  float draw = Random::Range(0.f, sum);
  const ScavengeRewardData* last = nullptr;  // the result when rounding leaves a rest of the draw
  for (const auto* data : *rows) {
    if (!data->IsForLevel(level)) continue;
    last = data;
    draw -= weigh(*data);
    if (draw <= 0) break;
  }
  return last;
}

const ScavengeRewardData* ScavengeDatabase::GetRandomRewardForLevel(int level) const {
  if (m_ScavengeDataByBuilding.IsEmpty()) return nullptr;
  const int object = Random::Range(0, int(m_ScavengeDataByBuilding.Size()));
  return GetRandomRewardForLevel(m_ScavengeDataByBuilding.At(size_t(object)).first, level);
}
