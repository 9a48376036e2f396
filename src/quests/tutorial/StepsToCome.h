#pragma once
#include "quests/types/QuestTypeTutorial.h"

// STAND-IN: the steps that other code names. Delete this file when they are built.
class QuestTypeTutorialHarvest : public QuestTypeTutorial {};
class QuestTypeTutorialCompleteQuest : public QuestTypeTutorial {};
class QuestTypeTutorialControls : public QuestTypeTutorial {
 public:
  static inline bool s_BlockBuildingSelection = false;
};
