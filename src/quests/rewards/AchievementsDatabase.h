#pragma once
#include <deque>
#include <map>
#include <string>
#include <string_view>

#include "core/shell/GameTable.h"
#include "engine/files/Json.h"
#include "quests/rewards/AchievementData.h"

// All achievements in the order in which the panel lists them, and the save section with their claimed stars.
class AchievementsDatabase : public GameTable<AchievementsDatabase> {
 public:
  static constexpr const char* kName = "Quests.Achievements";
  using ById = std::map<std::string, AchievementData*, std::less<>>;

  void ParseRow(const CSVRow& entry) override;  // a row that repeats an id is reported and left out

  std::deque<AchievementData>& GetAchievements() { return m_Achievments; }
  const ById& GetAchievementsById() const { return m_AchievementsById; }
  int CountWaitingToClaim() const;

  void OnStatUpdated(std::string_view statID);  // tells the achievements that count this statistic

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);  // achievements that the section lacks keep their stars

 private:
  std::deque<AchievementData> m_Achievments;
  Json m_SavedStars = Json::Object();  // as loaded, including those of achievements that are missing from the table
  ById m_AchievementsById;
  std::multimap<std::string, AchievementData*, std::less<>> m_AchievementsByStat;
};
