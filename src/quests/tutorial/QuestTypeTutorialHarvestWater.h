/*
 * Runs the harvest lesson with its own opening message and reveals five more elements of the main
 * screen once the quest is complete.
 */
#pragma once
#include "quests/tutorial/QuestTypeTutorialHarvest.h"

// The first harvest: water from the stream.
class QuestTypeTutorialHarvestWater : public QuestTypeTutorialHarvest {
 public:
  void Process() override {
    QuestTypeTutorialHarvest::Process();
    // Asked after the base class, so that a state it has just changed is seen in the same call.
    if (IsComplete())
      Lesson::Reveal({UIElement::eHUD_Alert, UIElement::eHUD_Settings, UIElement::eHUD_Inbox,
                      UIElement::eHUD_Achievements, UIElement::eHUD_Notifications});
  }

 private:
  void ShowMessage() override { Lesson::Say("TutorialHarvestWater", MenuLayerMessage::eTutorialRight); }
};
