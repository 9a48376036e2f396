/*
 * Checks the selection on each Process call, says one message when it is an Obstacle, and claims
 * the step at once, without waiting for the message to be read.
 */
#include "quests/tutorial/QuestTypeTutorialObstacles.h"

#include "core/shell/GameWorld.h"
#include "quests/tutorial/Lesson.h"
#include "world/Obstacle.h"

void QuestTypeTutorialObstacles::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Reveal({UIElement::eContext_Remove});
}

void QuestTypeTutorialObstacles::Process() {
  QuestType::Process();
  if (IsComplete() || !dynamic_cast<Obstacle*>(GameWorld::GetInstance()->GetSelectedBuilding().Get())) return;
  Lesson::Say("TutorialObstacles", MenuLayerMessage::eTutorialBottom);
  m_State = Claimed;
}
