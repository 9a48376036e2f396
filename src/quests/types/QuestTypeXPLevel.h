#pragma once
#include "quests/types/QuestType.h"

// A step that ends when the player has reached the level in the row's data.
class QuestTypeXPLevel : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  int m_Level = 0;
};
