#pragma once
#include <string>

// One row of the quest tables.
class QuestData {
 public:
  virtual ~QuestData() = default;
  std::string m_ItemNeeded;
  int CalculateRewardCoins(int level) const;
  int CalculateRewardPremium(int level) const;
  int CalculateRewardXp(int level) const;
};

// A wish that the player can fulfil. What kind it is decides when it is complete.
class QuestType {
 public:
  virtual ~QuestType() = default;
  virtual bool IsComplete() { return false; }
  const QuestData* Data = nullptr;
  int CreatedAtLevel = 1;  // the player's level when it was made
};

class QuestTypeGather : public QuestType {
 public:
  int GetQuantityRemaining() const;
};
class QuestTypeBuild : public QuestType {};
class QuestTypeUpgrade : public QuestType {};
class QuestTypeWait : public QuestType {};

class QuestTypeTutorialControls : public QuestType {
 public:
  static bool s_BlockBuildingSelection;
};
