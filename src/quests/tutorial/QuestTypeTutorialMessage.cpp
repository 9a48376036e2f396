/*
 * Queues the well-formed entries of a step's DATA and logs the others; the step is claimed in the
 * same call even if none was queued.
 */
#include "quests/tutorial/QuestTypeTutorialMessage.h"

#include "core/framework/debug/Debug.h"
#include "screens/shared/MenuLayerMessage.h"

void QuestTypeTutorialMessage::Process() {
  QuestType::Process();
  for (const std::string& message : splitCell(Data().m_Data, ';')) {
    if (splitCell(message, ':').size() >= 2)
      MenuLayerMessage::ParseAndQueueMessage(message);
    else
      Kiv::Debug::LogError("QuestTypeTutorialMessage: a message needs a tag and a location: ", message);
  }
  m_State = Claimed;
}
