#include "quests/QuestDatabase.h"

// STAND-IN: neutral answers until this class is built.
void QuestDatabase::LoadDatabase() {}
