#include "quests/types/QuestTypeGather.h"

#include <algorithm>

#include "economy/Economy.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/CampFire.h"

void QuestTypeGather::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  m_TargetResource = data.m_ItemNeeded;
  m_TargetQuantity = data.CalculateQuantityNeeded(createdAtLevel);
}

void QuestTypeGather::Process() {
  QuestType::Process();
  if (m_State == Active || m_State == Complete) m_State = GetQuantityRemaining() == 0 ? Complete : Active;
}

void QuestTypeGather::Cancel() {
  QuestType::Cancel();
  RecordOutcome("missionDismissed");
}

bool QuestTypeGather::Claim() {
  if (!QuestType::Claim()) return false;
  RecordOutcome("missionCompleted");
  Economy::Instance().ModifyResourceAmount(m_TargetResource, -m_TargetQuantity, CampFire::GetInstance() != nullptr);
  return true;
}

int QuestTypeGather::GetQuantityRemaining() const {
  return std::max(0, m_TargetQuantity - Economy::Instance().GetResourceAmount(m_TargetResource));
}

void QuestTypeGather::RecordOutcome(const char* eventId) const {
  AnalyticsEvent event(eventId);
  event.SetParameter("questItemName", m_TargetResource);
  event.SetParameter("questItemAmount", m_TargetQuantity);
  event.SetParameter("xpReward", m_Data->CalculateRewardXp(CreatedAtLevel()));
  event.SetParameter("grindReward", m_Data->CalculateRewardCoins(CreatedAtLevel()));
  event.SetParameter("premiumReward", m_Data->CalculateRewardPremium(CreatedAtLevel()));
  Analytics::Instance().RecordEvent(event);
}
