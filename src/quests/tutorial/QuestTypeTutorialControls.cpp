/*
 * Subtracts the camera's movement and turning in each frame from two budgets, while a state
 * machine shows the swipe gesture and then the rotation gesture until the budget for each is
 * spent. Building selection is blocked through the lesson object. The motion is measured before
 * the switch, so a phase already sees this frame's movement.
 */
#include "quests/tutorial/QuestTypeTutorialControls.h"

#include <cmath>

#include "presentation/camera/CameraController.h"

static void blockSelection(bool blocked) { QuestTypeTutorialControls::s_BlockBuildingSelection = blocked; }

void QuestTypeTutorialControls::Process() {
  QuestTypeTutorial::Process();
  m_Lesson.Set(blockSelection, true);
  MeasureCameraMotion();
  switch (m_Phase) {
    case eShowSwipe:
      SendStepCompleteAnalytic("ShowSwipe");
      m_Phase = eWaitForSwipe;
      break;
    case eWaitForSwipe:
      m_Lesson.ShowGesture("Swipe");
      if (m_TargetSwipe > 0) break;
      m_Lesson.EndGesture();
      SendStepCompleteAnalytic("WaitForSwipe");
      m_Phase = eShowRotation;
      break;
    case eShowRotation:
      SendStepCompleteAnalytic("ShowRotation");
      m_Phase = eWaitForRotation;
      break;
    case eWaitForRotation:
      m_Lesson.ShowGesture("Rotate");
      // The turning budget can be spent before this phase begins: a turn of 80 during the swipe
      // leaves 70 - 80 = -10. The gesture must still reach its loop.
      if (m_TargetRotation > 0 || !m_Lesson.IsGestureLooping()) break;
      m_Lesson.EndGesture();
      SendStepCompleteAnalytic("WaitForRotation");
      m_Phase = eDone;
      break;
    case eDone:
      if (Lesson::AreGesturesOver()) m_State = Claimed;
      break;
  }
}

// Turning counts from the start, so a player who has found out already is not asked again.
void QuestTypeTutorialControls::MeasureCameraMotion() {
  const CameraController& camera = *CameraController::GetInstance();
  const Vector3 position = camera.GetObject().GetPosition();
  const float rotation = camera.GetCurrentRotaion();
  // The first call has no earlier position to compare with, only the zeros from the header.
  if (m_Phase != eShowSwipe) {
    m_TargetSwipe -= glm::distance(position, m_PreviousPosition);
    m_TargetRotation -= std::abs(rotation - m_PreviousRotation);
  }
  m_PreviousPosition = position;
  m_PreviousRotation = rotation;
}
