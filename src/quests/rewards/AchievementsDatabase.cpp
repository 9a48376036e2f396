#include "quests/rewards/AchievementsDatabase.h"

// STAND-IN: neutral answers until this class is built.
void AchievementsDatabase::LoadDatabase() {}
void AchievementsDatabase::Serialize(Json&) {}
void AchievementsDatabase::DeSerialize(const Json&) {}
