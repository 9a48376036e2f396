#pragma once
#include <string>

#include "quests/types/QuestType.h"

// The cooldown card. It ends without a reward when its time is up, or at once when it has no timer. More time left than
// the timer allows means that the device clock was set back, which ends it, too.
class QuestTypeWait : public QuestType {
 public:
  void Process() override {
    if (ExpiresAt() <= 0 || IsTimeUp() || GetTimeRemaining() > Data().m_TimerInSecs) m_State = Claimed;
  }
  std::string GetIcon() const override { return "Clock.png"; }
};
