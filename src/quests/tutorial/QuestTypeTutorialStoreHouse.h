#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Opens the store's panel when the store first runs full, and explains its capacity and how to discard items.
class QuestTypeTutorialStoreHouse : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForTrigger, eStart, eHighlightCapacity, eHighlightItem, eDone };
  // The player gets a little of this, so that there is something cheap to discard.
  static constexpr const char* RESOURCE_ID = "Grass";
  static constexpr int RESOURCE_AMOUNT = 3;

  void OnStoreFull();
  void ShowNextHint();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForTrigger;
};
