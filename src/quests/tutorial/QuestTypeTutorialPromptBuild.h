#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// Pulses the build button and a building's card until the building that the row's DATA names has been placed.
class QuestTypeTutorialPromptBuild : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  void FinishIfPlaced();
  void PulseBuildButton();

  Lesson m_Lesson;
  Ref<Building> m_Building;
  float m_PulseTimer = 0;  // seconds until the button pulses again
};
