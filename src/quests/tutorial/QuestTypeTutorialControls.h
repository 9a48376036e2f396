#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

// Teaches the player to drag the island and to turn the view. No building can be selected until both are done.
class QuestTypeTutorialControls : public QuestTypeTutorial {
 public:
  static inline bool s_BlockBuildingSelection = false;

  void Process() override;

 private:
  enum Phase { eShowSwipe, eWaitForSwipe, eShowRotation, eWaitForRotation, eDone };

  void MeasureCameraMotion();

  Lesson m_Lesson;
  Phase m_Phase = eShowSwipe;
  float m_TargetSwipe = 10, m_TargetRotation = 70;  // world units and degrees that are still missing
  Vector3 m_PreviousPosition{0};
  float m_PreviousRotation = 0;
};
