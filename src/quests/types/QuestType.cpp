/*
 * Holds the state, the expiry time and the level of a quest, and moves them through its life.
 * Process expires an active quest and announces completion; Claim pays out and closes it.
 * Serialize and DeSerialize carry these three values through a save, with the state as a short
 * text.
 */
#include "quests/types/QuestType.h"

#include <algorithm>
#include <array>
#include <climits>

#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "engine/files/Json.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "quests/QuestManager.h"

namespace {

constexpr int kSecondsLostAtLevelUp = 60;
// Indexed by the value of QuestState, so the order must follow the enum: Canceled is 2 and gives
// "Ca". Saves contain these texts, so changing one makes older saves load that state as Active.
constexpr std::array kStateTexts = {"A", "X", "Ca", "Co", "Cl"};
constexpr const char* kInvalidStateText = "I";

}  // namespace

void QuestType::Init(const QuestData& data, int createdAtLevel) {
  // Only the pointer is kept, so the row must outlive the quest.
  m_Data = &data;
  m_CreatedAtLevel = createdAtLevel;
  // A quest from a save keeps its time, which goes on while the game is closed.
  if (data.m_TimerInSecs > 0 && m_ExpiresAt <= 0) m_ExpiresAt = GameClock::GetGameTime() + data.m_TimerInSecs;
  if (!data.m_Chatter.empty() && QuestManager::Instance().GetQuestChatterTag().empty())
    MenuLayerHUDProgressIndicators::ForceCharacterMessageRefresh();
}

void QuestType::Process() {
  // Only an active quest can expire; a complete one can wait for its claim past the deadline.
  if (m_State == Active && IsTimeUp()) m_State = Expired;
  if (m_State == m_PrevState) return;
  // Remembering the state makes the event fire once per change to Complete. The remembered state
  // is not saved, so a quest loaded as complete fires it once more.
  m_PrevState = m_State;
  if (m_State == Complete) EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_QUEST_COMPLETE);
}

void QuestType::OnLevelUP() {
  // An expiry at 1000 becomes 940. Untimed quests are skipped, which keeps their -1.
  if (m_Data->m_TimerInSecs > 0) m_ExpiresAt -= kSecondsLostAtLevelUp;
}

void QuestType::Cancel() {
  // A complete but unclaimed quest can still be canceled; a claimed one stays claimed.
  if (m_State < Claimed) m_State = Canceled;
}

bool QuestType::Claim() {
  if (m_State != Complete) return false;
  Economy::Instance().GiveQuestRewards(*this);
  // Set before the event, so that listeners already find the quest claimed.
  m_State = Claimed;
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_QUESTS_CLAIMED);
  return true;
}

bool QuestType::IsTimeUp() const { return m_ExpiresAt > 0 && GameClock::GetGameTime() >= m_ExpiresAt; }

int QuestType::GetTimeRemaining() const {
  // Clamped while still 64 bits wide, so the cast cannot wrap. Negative once the time is up.
  return int(std::clamp<int64_t>(m_ExpiresAt - GameClock::GetGameTime(), INT_MIN, INT_MAX));
}

std::string QuestType::GetIcon() const { return Economy::Instance().GetResourceIconPath(m_Data->m_ItemNeeded); }

std::shared_ptr<Texture> QuestType::GetIconTexure() const {
  return Economy::Instance().GetResourceIcon(m_Data->m_ItemNeeded);
}

void QuestType::Serialize(Json& object) const {
  object.Set(SaveGameFormat::GetOptimisedID("State"), StateToString(m_State));
  object.Set(SaveGameFormat::GetOptimisedID("Expire"), m_ExpiresAt);
  object.Set(SaveGameFormat::GetOptimisedID("cLvl"), m_CreatedAtLevel);
}

void QuestType::DeSerialize(const Json& token) {
  if (const Json& state = SaveGameFormat::GetProperty(token, "State"); !state.IsMissing())
    m_State = StringToState(state.AsText());
  // A missing entry keeps the present value, and anything below -1 becomes -1, the mark of an
  // untimed quest.
  m_ExpiresAt = std::max<int64_t>(SaveGameFormat::GetProperty(token, "Expire").AsInt64(m_ExpiresAt), -1);
  m_CreatedAtLevel = std::max(SaveGameFormat::GetProperty(token, "cLvl").AsInt(m_CreatedAtLevel), 0);
}

const char* QuestType::StateToString(QuestState state) {
  if (size_t(state) < kStateTexts.size()) return kStateTexts[state];
  Kiv::Debug::LogError("QuestState not serialized correctly ", state);
  return kInvalidStateText;
}

QuestType::QuestState QuestType::StringToState(std::string_view text) {
  if (text == kInvalidStateText) Kiv::Debug::LogWarning("QuestState not deserialized correctly. Assuming Active");
  const auto found = std::ranges::find(kStateTexts, text);
  // Any unknown text counts as Active, but only the invalid mark "I" is logged.
  return found == kStateTexts.end() ? Active : QuestState(found - kStateTexts.begin());
}
