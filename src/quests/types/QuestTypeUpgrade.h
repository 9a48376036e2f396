#pragma once
#include <string>

#include "quests/types/QuestType.h"

// Complete once a building of the needed kind has reached a level.
class QuestTypeUpgrade : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  std::string GetIconPath() const override;

 private:
  std::string m_TargetBuilding;
  int m_TargtLevel = 0;
};
