#include "quests/QuestDatabase.h"

#include <algorithm>
#include <optional>

#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameTable.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "engine/base/Maths.h"
#include "engine/base/Numbers.h"
#include "quests/types/QuestTypeRegistry.h"

namespace {

bool isUsable(const QuestData& row) {
  if (GameConfig::IsBuildingDisabled(row.m_BuildingFocus) || GameConfig::IsBuildingDisabled(row.m_ItemNeeded))
    return false;
  int level = 0;
  if (!QuestTypeRegistry::Has(row.m_QuestType))
    Kiv::Debug::LogError("Quest type not found: QuestType", row.m_QuestType);
  else if (row.m_QuestType == "Upgrade" && !row.GetUpgradeTarget())
    Kiv::Debug::LogError("Error parsing ITEM_NEEDED for ", row.m_Id);
  else if (row.m_QuestType == "XPLevel" && !readNumber(row.m_Data, level))
    Kiv::Debug::LogError("Error parsing DATA for ", row.m_Id);
  else
    return true;
  return false;
}

std::optional<int> findUnlockLevel(std::string_view building, int buildingLevel) {
  const EconomyLevelData* rule = EconomyDatabase::Instance().GetEntry(building, buildingLevel);
  return rule ? std::optional(rule->m_PreReqLevel) : std::nullopt;
}

// The player level at which the item of a camp quest can first be had.
std::optional<int> findFirstLevel(const QuestData& row) {
  if (row.m_ItemNeeded.empty()) return std::nullopt;
  if (row.m_QuestType == "Build") return findUnlockLevel(row.m_ItemNeeded, 1);
  if (row.m_QuestType == "Upgrade") {
    const QuestData::UpgradeTarget target = *row.GetUpgradeTarget();
    return findUnlockLevel(target.building, target.level);
  }
  if (row.m_QuestType == "Gather")
    if (const int level = Economy::Instance().GetResourceIntroducedAtLevel(row.m_ItemNeeded); level >= 1) return level;
  return std::nullopt;
}

void raiseLevelRange(QuestData& row) {
  const std::optional<int> firstLevel = findFirstLevel(row);
  if (!firstLevel) return;
  row.m_MinLevel = std::max(row.m_MinLevel, *firstLevel);
  if (row.m_MaxLevel < row.m_MinLevel) row.m_MaxLevel = toInt(row.m_MinLevel + 1.0);
}

// Indexed by ParsingMode.
constexpr const char* kQuestTables[] = {"Quests.Campfire", "Quests.Tutorial", "Quests.QuestTextGroups"};

}  // namespace

QuestDatabase& QuestDatabase::Instance() {
  static QuestDatabase instance;
  return instance;
}

void QuestDatabase::LoadDatabase() {
  if (!m_CampfireQuests.empty() || !m_TutorialQuests.empty()) return;  // live quests point at the rows
  for (const ParsingMode mode : {eCampfire, eTutorial, eQuestText}) LoadTable(mode, readTable(kQuestTables[mode]));
  for (const QuestData& row : m_CampfireQuests)
    Kiv::Debug::Assert(row.m_TextGroup.empty() || m_QuestTextByGroup.Has(row.m_TextGroup), "Quest ", row.m_Id,
                       " names the unknown text group ", row.m_TextGroup);
}

void QuestDatabase::LoadTable(ParsingMode mode, std::string_view text) {
  m_ParseMode = mode;
  m_TableName = kQuestTables[mode];
  LoadFromData(text, true);
  UnloadCSVData();
}

void QuestDatabase::ParseRow(const CSVRow& entry) {
  if (m_ParseMode == eQuestText) {
    const std::string& group = entry.GetString("Group");
    m_QuestTextByGroup[group].push_back(
        {group, entry.GetString("Description"), entry.GetString("Title"), entry.GetString("Building")});
    return;
  }

  QuestData row(entry, m_ParseMode == eTutorial);
  if (!isUsable(row)) return;
  if (m_ParseMode == eTutorial) {
    if (!AddRow(std::move(row), m_TutorialQuests, m_TutorialQuestsById))
      Kiv::Debug::LogError("Tutorial: m_TutorialQuestsById already contains :", m_PreviousQuestID);
    return;
  }
  raiseLevelRange(row);
  if (!AddRow(std::move(row), m_CampfireQuests, m_CampfireQuestsById))
    Kiv::Debug::LogError("Duplicate Quest ID: ", m_PreviousQuestID);
}

bool QuestDatabase::AddRow(QuestData row, Rows& rows, OrderedMap<const QuestData*>& byId) {
  if (row.m_PreReq == "^") row.m_PreReq = m_PreviousQuestID;
  m_PreviousQuestID = row.m_Id;
  const QuestData& added = rows.emplace_back(std::move(row));
  return byId.Add(added.m_Id, &added);
}

std::vector<const QuestData*> QuestDatabase::GetCampfireQuestsForLevel(int level) const {
  std::vector<const QuestData*> rows;
  for (const QuestData& row : m_CampfireQuests)
    if (row.m_MinLevel <= level && level <= row.m_MaxLevel) rows.push_back(&row);
  return rows;
}

std::span<const QuestText> QuestDatabase::GetQuestTextByGroup(std::string_view group) const {
  const std::vector<QuestText>* texts = m_QuestTextByGroup.Find(group);
  return texts ? std::span<const QuestText>(*texts) : std::span<const QuestText>();
}
