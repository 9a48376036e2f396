#include "quests/types/QuestType.h"

// STAND-IN: neutral answers until this class is built.
int QuestData::CalculateRewardCoins(int) const { return 0; }
int QuestData::CalculateRewardPremium(int) const { return 0; }
int QuestData::CalculateRewardXp(int) const { return 0; }
int QuestTypeGather::GetQuantityRemaining() const { return 0; }
bool QuestTypeTutorialControls::s_BlockBuildingSelection = false;
