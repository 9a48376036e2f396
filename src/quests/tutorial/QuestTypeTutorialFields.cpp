#include "quests/tutorial/QuestTypeTutorialFields.h"

#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/files/Json.h"
#include "world/Building.h"

void QuestTypeTutorialFields::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialFields::OnBuildingComplete}, GameEvents::GAME_EVENT_BUILDING_COMPLETE);
}

void QuestTypeTutorialFields::OnBuildingComplete(const EventData& data) {
  const std::string& id = eventText(data);
  if (m_Phase == eWaitForBuild && id.find("Field") != id.npos) VisitField(id);
}

void QuestTypeTutorialFields::VisitField(std::string_view databaseId) {
  m_Field = GameWorld::GetInstance()->FindBuildingByID(databaseId);
  if (m_Field) m_Phase = eMoveToBuilding;
}

void QuestTypeTutorialFields::Process() {
  QuestType::Process();
  if (m_Phase == eMoveToBuilding) {
    MoveToBuilding();
  } else if (m_Phase == eHighlightBuilding) {
    Lesson::BlockWorldTouches();
    if (Lesson::IsBannerEmpty()) m_State = Claimed;
  }
}

// The tap that finishes the field may also bring a new level, whose screen comes first. Until the player is back, the
// field can be moved or sold. If it is sold, the lesson waits for the next one.
void QuestTypeTutorialFields::MoveToBuilding() {
  if (!m_Field) {
    m_Phase = eWaitForBuild;
  } else if (m_Lesson.MayLeadPlayer(m_Field.Get())) {
    Lesson::BlockWorldTouches();
    m_Lesson.SetLetterBox(true);
    m_Lesson.FocusCamera(m_Field->GetPosition());
    Lesson::Say("TutorialFields1", MenuLayerMessage::eTutorialBottom);
    m_Phase = eHighlightBuilding;
  }
}

void QuestTypeTutorialFields::Serialize(Json& object) const {
  QuestType::Serialize(object);
  if (m_Field) object.Set("Field", m_Field->GetDatabaseID());
}

// A lesson that had to wait, or whose message was not read to the end, begins again after the next start.
void QuestTypeTutorialFields::DeSerialize(const Json& token) {
  QuestType::DeSerialize(token);
  VisitField(token["Field"].AsText());
}
