#include "quests/QuestData.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Numbers.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "quests/QuestDatabase.h"
#include "world/WeatherManager.h"

namespace {

// Table cells can hold any number, and converting one beyond the range of int is undefined.
int saturate(float value) { return int(std::clamp(value, -2e9f, 2e9f)); }

}  // namespace

QuestData::QuestData(const CSVDatabase::CSVRow& row, bool isTutorialStep)
    : m_Id(row.GetString("QUEST_ID")),
      m_QuestType(row.GetString("QUEST_TYPE")),
      m_PreReq(row.GetString("PRE_REQUISITE")),
      m_TimerInSecs(0),
      m_QtyNeeded(0),
      m_QtyNeededPerLevel(0),
      m_RewardXp(0),
      m_RewardXpPerLevel(0),
      m_RewardCoins(0),
      m_RewardCoinsPerLevel(0),
      m_RewardPremium(0),
      m_RewardPremiumPerLevel(0),
      m_Data(row.GetString("DATA")),
      m_Chatter(row.GetString("CHATTER")),
      m_BuildingFocus(row.GetString("BUILDING_FOCUS")),
      m_SkipIfComplete(row.GetString("SKIP_IF_COMPLETE")) {
  if (!isTutorialStep) ReadCampQuest(row);
}

void QuestData::ReadCampQuest(const CSVDatabase::CSVRow& row) {
  m_TitleTag = row.GetString("QUEST_TITLE");
  m_Priority = row.GetBool("PRIORITY");
  m_MinLevel = row.GetInteger("XP_LEVEL_MIN");
  m_MaxLevel = row.GetInteger("XP_LEVEL_MAX");
  m_IsSingleUse = row.GetBool("SINGLE_USE");
  m_ItemNeeded = row.GetString("ITEM_NEEDED");
  m_TimerInSecs = saturate(std::floor(row.GetNumber("TIMER_MINS") * 60));
  m_QtyNeeded = row.GetInteger("QTY_NEEDED");
  m_QtyNeededPerLevel = row.GetNumber("QTY_NEEDED_PER_LEVEL");
  m_QtyNeededPerLevelMax = row.GetInteger("QTY_NEEDED_PER_LEVEL_MAX", 100);
  m_RewardXp = row.GetInteger("XP_REWARD");
  m_RewardXpPerLevel = row.GetNumber("XP_REWARD_PER_LEVEL");
  m_RewardCoins = row.GetInteger("COIN_REWARD");
  m_RewardCoinsPerLevel = row.GetNumber("COIN_REWARD_PER_LEVEL");
  m_RewardPremium = row.GetInteger("PREMIUM_REWARD");
  m_RewardPremiumPerLevel = row.GetNumber("PREMIUM_REWARD_PER_LEVEL");
  m_Trigger = row.GetString("TRIGGER");
  m_TextGroup = row.GetString("TextGroup");
}

const QuestData& QuestData::CooldownQuest() {
  static QuestData row;
  row.m_QuestType = "Wait";
  row.m_Id = "QuestUnavailableBlurb";
  row.m_TitleTag = "QuestUnavailableTitle";
  row.m_TimerInSecs = SettingsDatabase::Instance().GetIntSetting("QUEST_COOLDOWN_TIME_SEC");
  return row;
}

int QuestData::CalculateAmount(int fixed, float perLevel, int level, int max) {
  if (fixed > 0) return fixed;
  const int amount = saturate(std::ceil(float(level) * perLevel));
  return max > 0 ? std::min(amount, max) : amount;
}

int QuestData::CalculateQuantityNeeded(int level) const {
  return CalculateAmount(m_QtyNeeded, m_QtyNeededPerLevel, std::max(1, level - m_MinLevel), m_QtyNeededPerLevelMax);
}

int QuestData::CalculateRewardXp(int level) const { return CalculateAmount(m_RewardXp, m_RewardXpPerLevel, level, -1); }

int QuestData::CalculateRewardCoins(int level) const {
  return CalculateAmount(m_RewardCoins, m_RewardCoinsPerLevel, level, -1);
}

int QuestData::CalculateRewardPremium(int level) const {
  return CalculateAmount(m_RewardPremium, m_RewardPremiumPerLevel, level, -1);
}

std::optional<QuestData::UpgradeTarget> QuestData::GetUpgradeTarget() const {
  const std::vector<std::string> pieces = splitCell(m_ItemNeeded, ';');
  int level = 0;
  if (pieces.size() < 2 || !readNumber(pieces[1], level)) return std::nullopt;
  return UpgradeTarget{pieces[0], level};
}

std::string QuestData::GetResourceNameTag() const {
  const size_t underscore = m_ItemNeeded.find('_');
  return m_ItemNeeded.substr(0, underscore != std::string::npos ? underscore : m_ItemNeeded.find(';'));
}

std::string QuestData::GetBlurbTag() const {
  const std::string seasonal = m_Id + "_" + WeatherManager::Instance().GetCurrentSeasonTextTag();
  return phrase(seasonal, "").empty() ? m_Id : seasonal;
}

std::string QuestData::GetBlurbForQuantity(int /*qty*/) const {
  const auto texts = QuestDatabase::Instance().GetQuestTextByGroup(m_TextGroup);
  if (m_TextGroup.empty() || texts.empty()) return phrase(GetBlurbTag());
  const std::string& tag = texts[size_t(Random::Range(0, int(texts.size())))].m_RawTag;
  return phrase(tag, "MissingLOCTAG:'" + tag + "'");
}

std::vector<std::string> splitCell(std::string_view cell, char separator) {
  std::vector<std::string> pieces;
  for (const std::string_view piece : split(cell, separator))
    if (!piece.empty()) pieces.emplace_back(piece);
  return pieces;
}
