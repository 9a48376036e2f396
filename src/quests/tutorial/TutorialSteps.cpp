#include "quests/tutorial/TutorialSteps.h"

#include "quests/types/QuestTypeRegistry.h"

void addTutorialSteps([[maybe_unused]] QuestTypeRegistry& registry) {}
