#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/data/CSVDatabase.h"

// One row of the quest tables: a camp quest or a tutorial step. Rows are read once and never change.
class QuestData {
 public:
  struct UpgradeTarget {
    std::string building;
    int level = 0;
  };

  QuestData() = default;
  // The table of tutorial steps has fewer columns: they have no level range, amounts or rewards.
  QuestData(const CSVDatabase::CSVRow& row, bool isTutorialStep);
  // The row of the card that takes the slot of a claimed or discarded quest for a while.
  static const QuestData& CooldownQuest();

  // Amounts for a quest that was created at this player level. The needed amount grows with the levels above the row's
  // minimum, the rewards with the level itself.
  static int CalculateAmount(int fixed, float perLevel, int level, int max);
  int CalculateQuantityNeeded(int level) const;
  int CalculateRewardXp(int level) const;
  int CalculateRewardCoins(int level) const;
  int CalculateRewardPremium(int level) const;
  int GetRawQtyNeeded() const { return m_QtyNeeded; }

  // The needed item read as "building;level"; empty when it has another form.
  std::optional<UpgradeTarget> GetUpgradeTarget() const;

  std::string GetResourceNameTag() const;
  std::string GetBlurbTag() const;  // the season's own description where there is one
  // The description on the card. A row with a text group draws another one at every call.
  std::string GetBlurbForQuantity(int qty) const;

  std::string m_Id, m_TitleTag;
  bool m_Priority = false;
  int m_MinLevel = 0, m_MaxLevel = 0;
  std::string m_QuestType, m_PreReq;
  bool m_IsSingleUse = false;
  std::string m_ItemNeeded;
  int m_TimerInSecs = -1;  // untimed unless above 0
  int m_QtyNeeded = -1;
  float m_QtyNeededPerLevel = -1;
  int m_QtyNeededPerLevelMax = 100;
  int m_RewardXp = -1;
  float m_RewardXpPerLevel = -1;
  int m_RewardCoins = -1;
  float m_RewardCoinsPerLevel = -1;
  int m_RewardPremium = -1;
  float m_RewardPremiumPerLevel = -1;
  std::string m_Trigger, m_Data, m_Chatter, m_BuildingFocus, m_TextGroup, m_SkipIfComplete;

 private:
  void ReadCampQuest(const CSVDatabase::CSVRow& row);
};

// The non-empty pieces of a table cell between separators.
std::vector<std::string> splitCell(std::string_view cell, char separator);
