#pragma once
#include "quests/tutorial/QuestTypeTutorialHarvest.h"

// The second harvest: wood from the forest.
class QuestTypeTutorialHarvestWood : public QuestTypeTutorialHarvest {
  void ShowMessage() override { Lesson::Say("TutorialHarvestWood", MenuLayerMessage::eTutorialRight); }
};
