/*
 * Waits for a finished building whose ID contains "Field", takes the camera there once the player
 * may be led, and claims the quest when the banner is empty again. The field is saved by its
 * database ID, so an interrupted visit can begin again.
 */
#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// The camera visits the first field that is finished.
class QuestTypeTutorialFields : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  void Serialize(Json& object) const override;
  void DeSerialize(const Json& token) override;

 private:
  enum Phase { eWaitForBuild, eMoveToBuilding, eHighlightBuilding };

  void OnBuildingComplete(const EventData& data);
  void VisitField(std::string_view databaseId);
  void MoveToBuilding();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForBuild;
  Ref<Building> m_Field;
};
