#include "quests/StoryDatabase.h"

// STAND-IN: neutral answers until this class is built.
void StoryDatabase::LoadDatabase() {}
