/*
 * Configures the page-visit base class with a page, a text and SetPulse, which stores the pulse in
 * a static flag that can be read without an instance.
 */
#pragma once
#include "quests/tutorial/QuestTypeTutorialPageVisit.h"
#include "screens/Pages.h"

// Sends the player to the list of running tasks.
class QuestTypeTutorialTaskMenu : public QuestTypeTutorialPageVisit {
 public:
  QuestTypeTutorialTaskMenu()
      : QuestTypeTutorialPageVisit(Page::Tasks, SetPulse, {"TutorialTaskMenu"}, MenuLayerMessage::eTutorialBottom) {}
  static bool ShouldPulseOnHUD() { return s_ShouldPulse; }

 private:
  static void SetPulse(bool pulse) { s_ShouldPulse = pulse; }
  static inline bool s_ShouldPulse = false;
};
