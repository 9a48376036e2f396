#include "quests/tutorial/QuestTypeTutorialFields.h"

#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "world/Building.h"

void QuestTypeTutorialFields::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialFields::OnBuildingComplete}, GameEvents::GAME_EVENT_BUILDING_COMPLETE);
}

void QuestTypeTutorialFields::OnBuildingComplete(const EventData& data) {
  const std::string& id = eventText(data);
  if (m_Phase != eWaitForBuild || id.find("Field") == id.npos) return;
  if (const Building* field = GameWorld::GetInstance()->FindBuildingByID(id)) {
    m_FieldPosition = field->GetPosition();
    m_Phase = eMoveToBuilding;
  }
}

void QuestTypeTutorialFields::Process() {
  QuestType::Process();
  if (m_Phase == eWaitForBuild) return;
  Lesson::BlockWorldTouches();
  if (m_Phase == eMoveToBuilding) {
    m_Lesson.SetLetterBox(true);
    m_Lesson.FocusCamera(m_FieldPosition);
    Lesson::Say("TutorialFields1", MenuLayerMessage::eTutorialBottom);
    m_Phase = eHighlightBuilding;
  } else if (Lesson::IsBannerEmpty()) {
    m_State = Claimed;
  }
}
