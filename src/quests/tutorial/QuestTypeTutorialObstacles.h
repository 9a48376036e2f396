#pragma once
#include "quests/types/QuestType.h"

// Explains obstacles when the player first selects one.
class QuestTypeTutorialObstacles : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
};
