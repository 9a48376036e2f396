#pragma once
#include <string>

#include "core/framework/events/EventData.h"
#include "quests/types/QuestType.h"

// A step that ends with a game event or with the selection of a building: "event:bldcmplt;selected:Store".
class QuestTypeWaitFor : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Release() override;
  void SetClaimed() { m_State = Claimed; }

 private:
  void ParseData();
  void OnEvent() { SetClaimed(); }
  void OnSelected(const EventData& buildingId);

  std::string m_SelectedId, m_EventId;  // empty when not awaited
};
