#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// The camera visits the first field that is finished.
class QuestTypeTutorialFields : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForBuild, eMoveToBuilding, eHighlightBuilding };

  void OnBuildingComplete(const EventData& data);

  Lesson m_Lesson;
  Phase m_Phase = eWaitForBuild;
  Vector3 m_FieldPosition{0};
};
