#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// Sends the player to the tool shed once it has reached level 2, and explains its panel.
class QuestTypeTutorialToolShed : public QuestType {
 public:
  void Process() override;

 private:
  enum Phase { eWaitForBuilding, eHighlightAxe, eDone };

  void WaitForBuilding();
  void HighlightAxe();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForBuilding;
  Ref<Building> m_ToolShed;
};
