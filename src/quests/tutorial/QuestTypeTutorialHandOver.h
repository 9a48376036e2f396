#pragma once
#include "quests/types/QuestType.h"

// The closing message. It comes when a camp quest is fulfilled after the workshop and kitchen lessons.
class QuestTypeTutorialHandOver : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaiting, eShowMessage, eDone };

  static bool HasMetConditions();
  void OnQuestComplete();

  Phase m_Phase = eWaiting;
};
