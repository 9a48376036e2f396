#include "quests/rewards/DailyRewardDatabase.h"

// STAND-IN: neutral answers until this class is built.
void DailyRewardDatabase::LoadDatabase() {}
