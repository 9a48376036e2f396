#pragma once
#include <string>

#include "quests/types/QuestType.h"

// The cooldown card. It ends without a reward when its time is up, or at once when it has no timer.
class QuestTypeWait : public QuestType {
 public:
  void Process() override {
    if (ExpiresAt() <= 0 || IsTimeUp()) m_State = Claimed;
  }
  std::string GetIcon() const override { return "Clock.png"; }
};
