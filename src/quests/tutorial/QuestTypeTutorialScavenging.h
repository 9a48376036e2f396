#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// Now and then points at a scavenging spot in view, and explains it when the player first selects one.
class QuestTypeTutorialScavenging : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  void PointAtASpot();

  Lesson m_Lesson;
  Ref<Building> m_CurrentHighlight;
  float m_PromptTimer = 0, m_EndPromptTimer = 0;  // seconds until the next hint, and until the current one ends
};
