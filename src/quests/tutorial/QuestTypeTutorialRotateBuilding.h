#pragma once
#include "quests/types/QuestType.h"

// Explains how to turn a building when the player first picks one up.
class QuestTypeTutorialRotateBuilding : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Stage { eWaitForEvent, eWaitForMessage, eDone };

  void OnPickupBuilding();

  Stage m_Stage = eWaitForEvent;
};
