#include "quests/types/QuestTypeXPLevel.h"

#include "economy/Economy.h"
#include "engine/base/Numbers.h"

void QuestTypeXPLevel::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  readNumber(data.m_Data, m_Level);  // checked when the table was read
}

void QuestTypeXPLevel::Process() {
  QuestType::Process();
  if (Economy::Instance().XpLevelTruncated() >= m_Level) m_State = Claimed;
}
