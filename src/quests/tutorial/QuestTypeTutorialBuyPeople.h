#pragma once
#include "quests/tutorial/QuestTypeTutorialPageVisit.h"
#include "screens/Pages.h"

// Sends the player to the screen on which new villagers are invited.
class QuestTypeTutorialBuyPeople : public QuestTypeTutorialPageVisit {
 public:
  QuestTypeTutorialBuyPeople()
      : QuestTypeTutorialPageVisit(Page::GetPeople, SetPulse, {"TutorialBuyPeople", "TutorialBuyPeople1"},
                                   MenuLayerMessage::eTutorialRight) {}
  static bool ShouldPulseOnHUD() { return s_ShouldPulse; }

 private:
  static void SetPulse(bool pulse) { s_ShouldPulse = pulse; }
  static inline bool s_ShouldPulse = false;
};
