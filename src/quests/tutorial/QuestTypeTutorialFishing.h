#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class FishingSpot;

// When the player first taps the jetty or a fishing spot, shows the jetty and then the nearest spot that has fish.
class QuestTypeTutorialFishing : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForTrigger, eHighlightJetty, eHighlightSpot, eDone };

  void OnSelectedBuilding(const EventData& data);
  void OnSelectedSpot();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForTrigger;
  Vector3 m_PierPosition{0};
  Ref<FishingSpot> m_FishingSpot;
};
