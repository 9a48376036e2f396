// Checks that every level brings something new, that the board always has a wish, that every star can be reached, and
// that trading makes no profit.
#include <algorithm>
#include <cmath>
#include <map>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "content/tables/GameTables.h"
#include "core/framework/config/GameConfig.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "quests/QuestDatabase.h"
#include "services/purchases/CoinPackDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"

namespace {

float setting(const char* key) { return SettingsDatabase::Instance().GetFloatSetting(key); }

TEST_F(GameTables, EveryLevelNeedsMoreExperienceAndBringsSomethingNew) {
  std::set<int> unlocking;
  for (const std::string& building : GetBuildings())
    for (const EconomyLevelData* row : GetLevels(building))
      if (row->m_CanBePlacedByPlayer) unlocking.insert(row->m_PreReqLevel);
  for (const auto& [id, recipe] : CraftingDatabase::Instance().GetAllRecipes())
    unlocking.insert(recipe->m_UnlocksAtXpLevel);
  for (const auto& [id, action] : HarvestDatabase::Instance().GetAllActions())
    unlocking.insert(action->UnlocksAtXpLevel());

  const ExperienceDatabase& levels = ExperienceDatabase::Instance();
  EXPECT_EQ(levels.GetXpThreshold(1), 0);
  for (int level = 1; level <= GetTopLevel(); level++) {
    SCOPED_TRACE(level);
    EXPECT_TRUE(unlocking.contains(level));
    EXPECT_GE(levels.GetMaxQuests(level), level == 1 ? 1 : levels.GetMaxQuests(level - 1));
    if (level > 1) {
      EXPECT_GT(levels.GetXpThreshold(level), levels.GetXpThreshold(level - 1));
    }
  }
}

TEST_F(GameTables, TheBoardNeverRunsOutOfWishes) {
  for (int level = 1; level <= GetTopLevel(); level++) {
    std::set<std::string> repeated;  // what the wishes ask for that may come again
    for (const QuestData* wish : QuestDatabase::Instance().GetCampfireQuestsForLevel(level))
      if (!wish->m_IsSingleUse) repeated.insert(wish->m_ItemNeeded);
    EXPECT_GT(int(repeated.size()), ExperienceDatabase::Instance().GetMaxQuests(level))
        << "nothing replaces a discarded wish at level " << level;
  }
}

TEST_F(GameTables, EveryStarCanBeReached) {
  const auto countUpgrades = [](const std::string& building) {
    return std::max(int(GetLevels(building).size()), 1) - 1;
  };
  int upgrades = 0;
  for (const std::string& building : GetBuildings()) upgrades += countUpgrades(building);

  // What a village can do only so many times. Levels of the shelter that are bought with pearls are no upgrades.
  const std::map<std::string, int> limits{
      {"UpgradeComplete", upgrades - countUpgrades("Shelter1")},
      {"UpgradeComplete_Lighthouse", countUpgrades("Lighthouse")},
      {"BuildCampFire", int(GetLevels("CampFire").size())},
      {"LevelUp", GetTopLevel() - 1},
      {"PopulationIncrease", GameConfig::POPULATION_CAP - GameConfig::MIN_NUM_OF_PEOPLE},
  };
  for (const auto& achievement : GetRows("Quests.Achievements")) {
    const auto limit = limits.find(achievement->GetString("STAT_ID"));
    if (limit == limits.end()) continue;
    EXPECT_LE(achievement->GetInteger("3_STAR_TARGET"), limit->second) << achievement->GetString("INTERNAL_ID");
  }
}

TEST_F(GameTables, EveryWishCanBeFulfilledAndPays) {
  const std::set<std::string> resources = GetResources();
  // Of the largest store that a player of this level can have.
  const auto capacityAt = [](int level) {
    int space = 0;
    for (const EconomyLevelData* store : GetLevels("Store"))
      if (store->m_PreReqLevel <= level) space = std::max(space, store->m_StorageSpace);
    return space + int(setting("STORAGE_BASE_AMOUNT"));
  };
  for (const QuestData& wish : QuestDatabase::Instance().GetAllCampfireQuests()) {
    SCOPED_TRACE(wish.m_Id);
    EXPECT_LE(wish.m_MinLevel, wish.m_MaxLevel);
    EXPECT_LE(wish.m_MaxLevel, GetTopLevel());
    EXPECT_GT(wish.CalculateRewardXp(wish.m_MinLevel), 0);
    if (wish.m_QuestType == "Gather") {
      EXPECT_TRUE(resources.contains(wish.m_ItemNeeded)) << wish.m_ItemNeeded;
      for (const int level : {wish.m_MinLevel, wish.m_MaxLevel})
        EXPECT_LE(wish.CalculateQuantityNeeded(level), capacityAt(level))
            << "the store is too small at level " << level;
    } else if (wish.m_QuestType != "Population") {
      const auto upgrade = wish.GetUpgradeTarget();
      const auto* row = EconomyDatabase::Instance().GetEntry(upgrade ? upgrade->building : wish.m_ItemNeeded,
                                                             upgrade ? upgrade->level : 1);
      ASSERT_NE(row, nullptr) << wish.m_ItemNeeded;
      EXPECT_TRUE(row->m_CanBePlacedByPlayer);
      EXPECT_LE(row->m_PreReqLevel, wish.m_MinLevel) << "comes before its building";
    }
  }
}

// The greetings promise "a few weeks" and "all December".
TEST_F(GameTables, ABuildingThatASeasonalGreetingNamesStaysForTwoWeeks) {
  DictionaryManager dictionaries;
  dictionaries.LoadDictionary("Localization.xml");
  const double newYear = fromCalendar({localCalendar().year, 1, 1, 12});
  Clock::SetManual(true);
  std::set<std::string> seasonal;
  for (int day = 0; day < 365; day++) {
    Clock::SetDate(newYear + day * 86400.);
    for (const auto& greeting : SettingsDatabase::Instance().GetSeasonalPopups()) {
      if (!greeting.IsWithinDateRange()) continue;
      const std::string words = toLower(phrase(greeting.m_Body));
      for (const std::string& building : GetBuildings()) {
        if (words.find(toLower(phrase(building))) == words.npos) continue;
        const EconomyLevelData& row = *GetLevels(building).front();
        EXPECT_LE(row.m_PreReqLevel, setting("SEASONAL_MESSAGE_MIN_XP_LEVEL")) << building;
        if (!row.m_PurchaseDateRestriction.IsSet()) continue;
        seasonal.insert(building);
        EXPECT_GE(row.GetDateRestrictionDaysLeft(), 14) << building << " on day " << day + 1 << " of the year";
      }
    }
  }
  EXPECT_EQ(seasonal, (std::set<std::string>{"PumpkinLamp", "SnowFriend"}));
}

TEST_F(GameTables, SellingABuildingNeverPays) {
  const float refund = setting("SELL_BUILDING_REFUND_PERCENTAGE");
  for (const std::string& building : GetBuildings()) {
    const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(building, 1);
    if (!row || !row->m_CanBePlacedByPlayer || row->m_BuildCostCoins == 0) continue;
    const float coins = float(row->m_BuildCostCoins), rise = row->m_BuildCostIncreaseMultiplier;
    for (int owned = 1; owned <= *std::ranges::max_element(row->m_FireLevelCap); owned++)
      EXPECT_LT(std::ceil(refund * coins * (1 + rise * float(owned))), coins * (1 + rise * float(owned - 1)))
          << "copy " << owned << " of " << building;
  }
}

TEST_F(GameTables, CoinPacksCostAsMuchAsMissingCoins) {
  for (const CoinPackData& pack : CoinPackDatabase::Instance().GetProductData()) {
    const float worth = float(pack.m_NumCoins) * setting("COIN_TO_PREMIUM");
    EXPECT_GE(worth, float(pack.m_PremiumCost)) << pack.m_ProductId;
    EXPECT_LE(worth, float(pack.m_PremiumCost) * 1.5f) << pack.m_ProductId;
  }
}

}  // namespace
