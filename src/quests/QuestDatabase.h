#pragma once
#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/data/CSVDatabase.h"
#include "quests/QuestData.h"

// One of the alternative descriptions of a group.
struct QuestText {
  std::string m_Group, m_RawTag, m_Title, m_BuildingId;
};

// The tables of camp quests, tutorial steps and quest descriptions. A row from which no working quest could be made is
// reported and dropped while loading, so every row handed out can be used. Rows never move or go, so pointers to
// them stay valid.
class QuestDatabase : public CSVDatabase {
 public:
  enum ParsingMode { eCampfire = 0, eTutorial = 1, eQuestText = 2 };
  using Rows = std::deque<QuestData>;

  static QuestDatabase& Instance();
  // Needs the economy's tables, which tell from which level on a quest can be fulfilled.
  void LoadDatabase();
  void LoadTable(ParsingMode mode, std::string_view text);

  std::vector<const QuestData*> GetCampfireQuestsForLevel(int level) const;
  const QuestData* GetCampfireQuestById(std::string_view id) const { return m_CampfireQuestsById.Get(id); }
  const QuestData* GetTutorialQuestById(std::string_view id) const { return m_TutorialQuestsById.Get(id); }
  const Rows& GetAllCampfireQuests() const { return m_CampfireQuests; }
  const Rows& GetTutorialQuests() const { return m_TutorialQuests; }
  std::span<const QuestText> GetQuestTextByGroup(std::string_view group) const;  // empty for an unknown group

 private:
  void ParseRow(const CSVRow& entry) override;
  // False when the id was taken; the earlier row then keeps it.
  bool AddRow(QuestData row, Rows& rows, OrderedMap<const QuestData*>& byId);

  std::string m_PreviousQuestID;
  ParsingMode m_ParseMode = eCampfire;
  Rows m_CampfireQuests, m_TutorialQuests;
  OrderedMap<const QuestData*> m_CampfireQuestsById, m_TutorialQuestsById;
  OrderedMap<std::vector<QuestText>> m_QuestTextByGroup;
};
