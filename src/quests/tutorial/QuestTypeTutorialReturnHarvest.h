#pragma once
#include <string>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Follows a harvest of the resource that the row's DATA names to the store, until the player has collected it.
class QuestTypeTutorialReturnHarvest : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;
  void Serialize(Json& object) const override;
  void DeSerialize(const Json& token) override;

 private:
  enum Phase { eWaitForHarvest, eWaitForReturn, eWaitForCollect, eHighlightCampFire, eDone };

  const std::string& GetResource() const { return m_Data->m_Data; }
  void OnComplete();
  void OnCollected(const EventData& resourceId);
  bool TrackResourceCarrier();  // true when the camera has begun to follow somebody
  void Finish();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForHarvest;
  float m_StateTimer = 1.25f;  // seconds between the collection and the end of the step
  bool m_HasFoundCarrier = false;
};
