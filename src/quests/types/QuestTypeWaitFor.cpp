#include "quests/types/QuestTypeWaitFor.h"

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"

void QuestTypeWaitFor::Init(const QuestData& data, int createdAtLevel) {
  const bool isFirstInit = m_Data != &data;
  QuestType::Init(data, createdAtLevel);
  if (!isFirstInit) return;

  ParseData();
  EventManager& events = EventManager::Instance();
  if (!m_EventId.empty()) events.RegisterForEvent({this, &QuestTypeWaitFor::OnEvent}, m_EventId);
  if (!m_SelectedId.empty())
    events.RegisterForEvent({this, &QuestTypeWaitFor::OnSelected}, GameEvents::GAME_EVENT_BUILDING_SELECTED);
}

void QuestTypeWaitFor::Release() {
  EventManager& events = EventManager::Instance();
  events.DeRegisterForEvent({this, &QuestTypeWaitFor::OnEvent}, m_EventId);
  events.DeRegisterForEvent({this, &QuestTypeWaitFor::OnSelected}, GameEvents::GAME_EVENT_BUILDING_SELECTED);
}

void QuestTypeWaitFor::ParseData() {
  for (const std::string& part : splitCell(m_Data->m_Data, ';')) {
    const std::vector<std::string> pair = splitCell(part, ':');
    if (pair.size() >= 2 && pair[0] == "selected")
      m_SelectedId = pair[1];
    else if (pair.size() >= 2 && pair[0] == "event")
      m_EventId = pair[1];
    else
      Kiv::Debug::LogError("Quest: WaitFor: Incorrect data");
  }
}

void QuestTypeWaitFor::OnSelected(const EventData& buildingId) {
  if (eventText(buildingId) == m_SelectedId) SetClaimed();
}
