/*
 * Says one message when a building is picked up and claims the step after it has been read.
 */
#include "quests/tutorial/QuestTypeTutorialRotateBuilding.h"

#include "core/framework/events/GameEvents.h"
#include "quests/tutorial/Lesson.h"

void QuestTypeTutorialRotateBuilding::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialRotateBuilding::OnPickupBuilding}, GameEvents::GAME_EVENT_BUILDING_PICKEDUP);
}

void QuestTypeTutorialRotateBuilding::OnPickupBuilding() {
  // A pickup while another message is showing is passed over, so the lesson waits for the next one
  // instead of queueing behind it.
  if (m_Stage != eWaitForEvent || !Lesson::IsBannerEmpty()) return;
  Lesson::Say("TutorialRotateBuilding", MenuLayerMessage::eTutorialBottom);
  m_Stage = eWaitForMessage;
}

void QuestTypeTutorialRotateBuilding::Process() {
  QuestType::Process();
  if (m_Stage == eDone)
    m_State = Claimed;
  else if (m_Stage == eWaitForMessage && Lesson::IsBannerEmpty())
    m_Stage = eDone;
}
