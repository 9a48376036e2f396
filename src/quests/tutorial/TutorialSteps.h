#pragma once

class QuestTypeRegistry;

// Registers the class of every tutorial step under the word by which the tutorial table names it.
void addTutorialSteps(QuestTypeRegistry& registry);
