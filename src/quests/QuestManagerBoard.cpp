// The camp quests of the QuestManager: which are offered, and what takes the slot of a finished one.
#include <algorithm>
#include <chrono>

#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "economy/TechTree.h"
#include "engine/base/Random.h"
#include "quests/QuestDatabase.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeWait.h"

namespace {

// With more priority quests than this on the board, priority rows are no longer preferred.
constexpr int kPreferredPriorityQuests = 2;

// The type is compared too, so a quest of another type that names the same item does not count as
// gathering it.
bool gathers(const QuestData& row, const std::string& item) {
  return row.m_QuestType == "Gather" && row.m_ItemNeeded == item;
}

// A cooldown holds a slot on the board like any other quest. It is recognised by its class, not by
// its id.
bool isCooldown(const std::shared_ptr<QuestType>& quest) { return quest->Is<QuestTypeWait>(); }

}  // namespace

void QuestManager::UpdateCampQuests() {
  // Runs from the back, so erasing entry i shifts only quests that this pass has already handled.
  // An empty board never enters the loop, because the test comes before the decrement.
  for (size_t i = m_ActiveQuests.size(); i-- > 0;) {
    switch (m_ActiveQuests[i]->GetState()) {
      case QuestType::Active:
      case QuestType::Complete:
        m_ActiveQuests[i]->Process();
        break;
      case QuestType::Expired:
        // An expired quest leaves no cooldown behind. Its slot disappears, and the refresh may
        // fill the gap.
        m_ActiveQuests.erase(m_ActiveQuests.begin() + ptrdiff_t(i));
        RefreshQuests();
        break;
      case QuestType::Canceled:
        // The item has to be read before the next line replaces the quest with a cooldown. It
        // blocks similar offers until the list is cleared or shortened.
        m_DiscardedItems.push_back(m_ActiveQuests[i]->Data().m_ItemNeeded);
        m_ActiveQuests[i] = CreateQuest(QuestData::CooldownQuest());
        StatsManager::Instance().AddToStat(StatsManager::StatID_QuestCanceled, 1);
        RefreshQuests();
        break;
      case QuestType::Claimed:
        RetireCampQuest(i);
        break;
    }
  }
}

// Swaps the quest in place: an ordinary quest gives way to a cooldown, a cooldown to the next
// quest. The board keeps its size, so the index loop in UpdateCampQuests can carry on.
void QuestManager::RetireCampQuest(size_t index) {
  std::shared_ptr<QuestType>& slot = m_ActiveQuests[index];
  slot->Release();
  MarkComplete(slot->Data().m_Id);

  if (isCooldown(slot)) {
    Rows next = GetEligableQuestData(1);
    // Each pass forgets the oldest discarded item and searches again, until a row turns up or the
    // list is empty. If A and B were discarded in that order and only rows for B remain, A goes
    // first without success, then B goes and its row is found.
    for (; next.empty() && !m_DiscardedItems.empty(); next = GetEligableQuestData(1))
      m_DiscardedItems.erase(m_DiscardedItems.begin());  // better the quest that was discarded first than none
    // When even an empty list yields nothing, another cooldown keeps the slot, and the search is
    // repeated once that one is claimed.
    slot = CreateQuest(next.empty() ? QuestData::CooldownQuest() : *next.front());
  } else {
    slot = CreateQuest(QuestData::CooldownQuest());
    StatsManager::Instance().OnWellBeingEvent(StatsManager::eQuestComplete);
  }
  RefreshQuests();
  m_GameDayLastQuestCompleted = int(GameClock::GetGameDay());
  GameWorld::GetInstance()->RequestAutoSave();
}

void QuestManager::RefillCampQuests() {
  // Cooldowns count towards the total, so their slots are not filled here. With a maximum of 3 and
  // a board of one quest and one cooldown, one row is wanted.
  if (const int wanted = GameConfig::MAX_ACTIVE_QUESTS() - TotalQuests(); wanted > 0)
    for (const QuestData* row : GetEligableQuestData(wanted)) m_ActiveQuests.push_back(CreateQuest(*row));
  // Comes after the fill, so the rows just picked still respected the discarded items.
  if (std::ranges::none_of(m_ActiveQuests, isCooldown)) m_DiscardedItems.clear();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_QUESTS_REFRESHED);
  m_AllowQuestRefresh = false;
}

// Draws at random without putting back. A drawn row leaves the pool whether it is chosen or not,
// which ends the loop, so the result can be shorter than count or empty.
QuestManager::Rows QuestManager::GetEligableQuestData(int count) {
  Rows pool = FindOfferableRows(), chosen;
  while (!pool.empty() && int(chosen.size()) < count) {
    const auto drawn = pool.begin() + Random::Range(0, int(pool.size()));
    const std::string& item = (*drawn)->m_ItemNeeded;
    // Looks at the board and at the rows chosen in this call, because the latter are not on the
    // board yet.
    const bool isItemTaken =
        std::ranges::any_of(m_ActiveQuests, [&](const auto& quest) { return gathers(quest->Data(), item); }) ||
        std::ranges::any_of(chosen, [&](const QuestData* row) { return gathers(*row, item); });
    if (!isItemTaken) chosen.push_back(*drawn);
    pool.erase(drawn);
  }
  return chosen;
}

// The priority rows while the board holds few of them and one can be offered; otherwise all rows of the level.
QuestManager::Rows QuestManager::FindOfferableRows() {
  const int level = Economy::Instance().XpLevelTruncated();
  const auto filter = [&](bool priorityOnly) {
    // This is a copy of the list, so rows can be removed from it freely.
    Rows pool = QuestDatabase::Instance().GetCampfireQuestsForLevel(level);
    for (size_t i = pool.size(); i-- > 0;)
      if ((priorityOnly && !pool[i]->m_Priority) || !CanBeOffered(*pool[i], level))
        pool.erase(pool.begin() + ptrdiff_t(i));
    return pool;
  };

  // Counted once per call. Rows that are then drawn for the same refill do not raise the number.
  const auto priorityQuests =
      std::ranges::count_if(m_ActiveQuests, [](const auto& quest) { return quest->Data().m_Priority; });
  if (priorityQuests <= kPreferredPriorityQuests)
    if (Rows pool = filter(true); !pool.empty()) return pool;
  return filter(false);
}

// Not a pure test: ApplySkipRule and the prerequisite step can mark quests complete, and that
// stays even if a later check refuses the row.
bool QuestManager::CanBeOffered(const QuestData& row, int level) {
  if (std::ranges::count(m_DiscardedItems, row.m_ItemNeeded) > 0) return false;
  if (TechTree::IsTechSoftCapped(row.m_MinLevel)) return false;
  if (row.m_IsSingleUse && IsQuestComplete(row.m_Id)) return false;
  if (ApplySkipRule(row)) return false;
  if (!row.m_PreReq.empty() && !IsQuestComplete(row.m_PreReq)) {
    const QuestData* prerequisite = QuestDatabase::Instance().GetCampfireQuestById(row.m_PreReq);
    // A prerequisite with a maximum level of 5 still blocks this row at level 5. At level 6 it
    // counts as done, as does a prerequisite that has no row at all.
    if (prerequisite && prerequisite->m_MaxLevel >= level) return false;
    MarkComplete(row.m_PreReq);  // it can never be offered again, so it must not block its successors
  }
  if (Contains(m_ActiveQuests, row.m_Id)) return false;
  // Gather rows also wait for the level at which their resource is shown; other types skip this
  // check.
  return row.m_QuestType != "Gather" || level >= Economy::Instance().GetResourceShowAtLevel(row.m_ItemNeeded);
}

// Ignores the CanBeOffered rules and the board's maximum. If the board grows past the maximum,
// RefillCampQuests adds nothing until it has shrunk below it again.
bool QuestManager::InjectQuest(std::string_view id) {
  if (Contains(m_ActiveQuests, id)) return true;
  const QuestData* row = QuestDatabase::Instance().GetCampfireQuestById(id);
  if (row) m_ActiveQuests.insert(m_ActiveQuests.begin(), CreateQuest(*row));
  return row != nullptr;
}

// Completed quests stay recorded, so single-use rows do not come back.
void QuestManager::Reset() {
  m_ActiveQuests.clear();
  m_DiscardedItems.clear();
  RefreshQuests();
}

void QuestManager::OnLevelUpClosed() {
  for (const auto& quest : m_ActiveQuests) quest->OnLevelUP();
}

// Returns 0 both when no day is recorded and when the last one is today. With day 12 recorded, day
// 15 gives 3.
int QuestManager::GetDaysSinceLastQuestCompleted() const {
  return m_GameDayLastQuestCompleted < 0 ? 0 : int(GameClock::GetGameDay()) - m_GameDayLastQuestCompleted;
}

QuestManager::Quests QuestManager::DBGGetAllQuests() {
  const QuestDatabase::Rows& rows = QuestDatabase::Instance().GetAllCampfireQuests();
  Kiv::Debug::Log("DBGGetAllQuests: Instantiating ", rows.size(), " quests");
  const auto start = std::chrono::steady_clock::now();
  Quests quests;
  for (const QuestData& row : rows) quests.push_back(CreateQuest(row));
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
  Kiv::Debug::Log("DBGGetAllQuests: took ", taken.count(), " s");
  return quests;
}
