#pragma once
#include "quests/types/QuestType.h"

// Queues the banner messages in its row's DATA, such as "Hello:btm;Story1_1:nar:4", and is finished at once.
class QuestTypeTutorialMessage : public QuestType {
 public:
  void Process() override;
};
