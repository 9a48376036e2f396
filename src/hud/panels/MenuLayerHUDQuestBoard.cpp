/*
 * Keeps one card per quest and moves the cards with two ratios: m_RemovalRatio runs from 1 (out)
 * to 0 (in place), and m_YOffsetRatio closes the gap a departed card leaves. Claiming or
 * discarding only marks a card, and the frame loop slides it out, erases it and then lets the list
 * be refreshed. The order of m_Quests is the order of the rows, so each change in its size is
 * followed by RefreshRows. Cooldown quests get a card only when there is nothing else to show.
 */
#include "hud/panels/MenuLayerHUDQuestBoard.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/TechTree.h"
#include "engine/base/Clock.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeBuild.h"
#include "quests/types/QuestTypeGather.h"
#include "quests/types/QuestTypePopulation.h"
#include "quests/types/QuestTypeUpgrade.h"
#include "quests/types/QuestTypeWait.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/popups/PopupData.h"
#include "services/audio/AudioManager.h"

namespace {

// At these speeds a card leaves in a quarter of a second, its gap closes in a third, and a new
// card arrives in a fifth.
constexpr float kSlideOutSpeed = 4, kCloseGapSpeed = 3, kSlideInSpeed = 5;  // share of the way per second
constexpr float kNextCardStartsAt = .8f;                                    // removal ratio of the card above
constexpr float kSecondsWithoutChatter = 20;

int cooldownSeconds() { return QuestData::CooldownQuest().m_TimerInSecs; }

}  // namespace

bool MenuLayerHUDQuestBoard::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Scene().Get("DialogTitle_BG1").SetShouldFlushText(true);
  m_ScrollPanel = FindScrollPanel("Quests_Null");
  Kiv::Debug::Assert(m_ScrollPanel, "The quest board has no list \"Quests_Null\"");
  EventManager::Instance().RegisterForEvent({this, &MenuLayerHUDQuestBoard::OnQuestsRefreshed},
                                            GameEvents::GAME_EVENT_QUESTS_REFRESHED);
  return isInstanced;
}

void MenuLayerHUDQuestBoard::EnterPage() {
  MenuLayerSlideOutMenu::EnterPage();
  m_Quests.clear();
  RefreshRows();
  // The cards are not built here. The flag makes the first Process with focus do it through
  // AnimateCards, after the quest manager has refreshed its quests.
  m_IsOpen = m_ListRefreshRequired = true;
  QuestManager::Instance().RefreshQuests();
  ScaleOnTablet({"Right:TopRight", "Right:BottomRight"});
  MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(kSecondsWithoutChatter);
}

bool MenuLayerHUDQuestBoard::ExitPage(eMenuAction action) {
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  m_IsOpen = false;
  MenuLayerHUDProgressIndicators::SuppressCharacterMessageBubbles(kSecondsWithoutChatter);
  return true;
}

void MenuLayerHUDQuestBoard::Process() {
  MenuLayerSlideOutMenu::Process();
  // The methods called below use m_ScrollPanel without a check and rely on this return.
  if (!HasFocus() || !m_ScrollPanel) return;
  if (m_IsOpen) {
    AnimateCards();
  } else {
    // A closed board has no motion to wait for, so the list is refreshed at once and every card is
    // put back outside, ready to slide in.
    if (m_ListRefreshRequired) RefreshQuests();
    for (const auto& card : m_Quests) card->m_RemovalRatio = 1;
  }
  const bool isLesson = QuestManager::Instance().IsTutorialQuestBoardQuestActive();
  m_ScrollPanel->SetProcessEnabled(!isLesson);  // the card in the lesson's spot must stay in view
  if (isLesson) CameraController::GetInstance()->SetMenusHasTouch();
  HandleMenuEvent();
}

// Cards slide in from first to last, so the last one being in place stands for them all. An empty
// board never counts as fully open.
bool MenuLayerHUDQuestBoard::IsFullyOpen() {
  return GetAnimationPlayer().IsComplete() && m_IsOpen && !m_Quests.empty() && m_Quests.back()->m_RemovalRatio <= 0;
}

bool MenuLayerHUDQuestBoard::HasQuest(const QuestType& quest) {
  // Quests are compared by address, so two quests of the same kind can each have a card.
  return std::ranges::any_of(m_Quests, [&](const auto& card) { return card->m_QuestData.get() == &quest; });
}

// ---- motion ----

void MenuLayerHUDQuestBoard::AnimateCards() {
  const bool hasCardLeft = SlideOutCards();
  SlideInCards();
  if (hasCardLeft) RefreshRows();
  if (m_ListRefreshRequired && std::ranges::none_of(m_Quests, &Card::m_ToBeRemoved)) RefreshQuests();
}

bool MenuLayerHUDQuestBoard::SlideOutCards() {
  const float delta = Clock::GetDelta();
  for (const auto& card : m_Quests) {
    if (!card->m_ToBeRemoved) continue;
    card->m_RemovalRatio = std::min(1.f, card->m_RemovalRatio + kSlideOutSpeed * delta);
    // The test for equality is exact because min caps the ratio at 1. With frames of 0.05 seconds
    // the ratio grows by 0.2, so the gap starts to close in the fifth frame.
    if (card->m_RemovalRatio == 1) card->m_YOffsetRatio += kCloseGapSpeed * delta;
  }
  return std::erase_if(m_Quests, [](const auto& card) { return card->m_YOffsetRatio >= 1; }) > 0;
}

void MenuLayerHUDQuestBoard::SlideInCards() {
  float yOffset = 0;
  const Card* above = nullptr;
  for (const auto& card : m_Quests) {
    card->m_YOffset = yOffset;
    // Each card passes its closed share of a row on to those below. With a spacing of 200 and a
    // ratio of 0.5, they are shifted by -100. At 1 the card is erased and they move up one row,
    // just as their shift falls away, so nothing jumps.
    yOffset -= m_ScrollPanel->GetSpacing().y * card->m_YOffsetRatio;
    // The stagger comes from the card above: it has to fall from 1 to below 0.8, about 0.04
    // seconds, before the next one starts. A card that is leaving holds nobody up.
    const bool isItsTurn = !above || above->m_RemovalRatio < kNextCardStartsAt || above->m_ToBeRemoved;
    if (isItsTurn && !card->m_ToBeRemoved)
      card->m_RemovalRatio = std::max(0.f, card->m_RemovalRatio - kSlideInSpeed * Clock::GetDelta());
    above = card.get();
  }
}

// ---- which cards there are ----

void MenuLayerHUDQuestBoard::RefreshQuests() {
  m_ListRefreshRequired = false;
  std::shared_ptr<QuestType> nextCooldown;  // the one that ends first
  // Starting from the full cooldown with <= also admits a wait that has only just begun. With a
  // cooldown of 600 and waits of 600 and 240 left, the one with 240 is kept.
  int soonest = cooldownSeconds();
  for (const auto& quest : GetQuestsToShow()) {
    if (!quest->Is<QuestTypeWait>()) {
      AddCard(quest);
    } else if (quest->GetTimeRemaining() <= soonest) {
      soonest = quest->GetTimeRemaining();
      nextCooldown = quest;
    }
  }

  if (m_Quests.empty() && nextCooldown) AddCard(nextCooldown);
  // A cooldown card that was alone has to go once a real quest joins it. It is only marked here
  // and slides out like a claimed one.
  if (m_Quests.size() > 1)
    for (const auto& card : m_Quests)
      if (card->m_QuestData->Is<QuestTypeWait>()) card->m_ToBeRemoved = true;
  RefreshRows();
}

// Complete quests come first.
std::vector<std::shared_ptr<QuestType>> MenuLayerHUDQuestBoard::GetQuestsToShow() {
  const bool showsAll = GameCheats::SHOW_ALL_QUESTS_AT_BOARD;
  // The debug list is kept so that each refresh offers the same objects, which HasQuest needs to
  // recognise the cards already there.
  if (showsAll && m_DebugAllQuests.empty()) m_DebugAllQuests = QuestManager::DBGGetAllQuests();
  QuestManager::Quests quests = showsAll ? m_DebugAllQuests : QuestManager::Instance().GetActiveQuests();
  // This reorders a local copy, not the manager's list. The partition is stable, so quests keep
  // their order within both groups.
  std::stable_partition(quests.begin(), quests.end(), std::mem_fn(&QuestType::IsComplete));
  return quests;
}

void MenuLayerHUDQuestBoard::AddCard(const std::shared_ptr<QuestType>& quest) {
  if (HasQuest(*quest)) return;
  const QuestData& row = quest->Data();
  std::string blurb;
  const auto hasBlurb = [&](const auto& card) { return card->m_Blurb == blurb; };
  // Each call may choose another text of the quest's group. A few are enough to find one that no other card shows.
  for (int attempts = 10; attempts > 0; attempts--) {
    // The quantity follows from the level at which the quest was created. If all ten tries give a
    // text already in use, the last is taken anyway. The card stores it, so the wording stays the
    // same while it is shown.
    blurb = row.GetBlurbForQuantity(row.CalculateQuantityNeeded(quest->CreatedAtLevel()));
    if (std::ranges::none_of(m_Quests, hasBlurb)) break;
  }
  m_Quests.push_back(std::make_shared<Card>(Card{quest, blurb}));
}

void MenuLayerHUDQuestBoard::RefreshRows() {
  if (!m_ScrollPanel) return;
  m_ScrollPanel->SetVirtualSize(int(m_Quests.size()));
  m_ScrollPanel->RefreshItems();
}

// ---- what the player does ----

bool MenuLayerHUDQuestBoard::OnMenuEvent(int code) {
  if (code == eExit) {
    returnToIsland();
    return true;
  }
  // Each button kind owns a block of MAX_DISPLAYABLE_QUESTS codes, one per visible row. The offset
  // within the block is a slot, which the panel turns into an index in m_Quests.
  constexpr std::pair<int, void (*)(const std::shared_ptr<Card>&)> kRowButtons[] = {
      {eClaim0, Claim}, {eDiscard0, AskToDiscard}, {eHint0, ShowHint}};
  for (const auto& [firstCode, act] : kRowButtons) {
    if (code < firstCode || code >= firstCode + MAX_DISPLAYABLE_QUESTS) continue;
    const auto index = size_t(m_ScrollPanel->GetVirtualIndex(code - firstCode));
    // A negative index becomes huge as size_t and fails the size check. A card on its way out
    // ignores its buttons, so it cannot be claimed twice, yet the press still counts as handled.
    if (index < m_Quests.size() && !m_Quests[index]->m_ToBeRemoved) act(m_Quests[index]);
    return true;
  }
  return false;
}

void MenuLayerHUDQuestBoard::Claim(const std::shared_ptr<Card>& card) {
  // A refused claim leaves the card as it was, without a sound.
  if (!card->m_QuestData->Claim()) return;
  AudioManager::Instance().PlaySFX("SFX_PositiveLarge");
  card->m_ToBeRemoved = true;
}

void MenuLayerHUDQuestBoard::AskToDiscard(const std::shared_ptr<Card>& card) {
  // Whole minutes are shown, rounded down: 150 seconds reads as 2. The answer comes later, so the
  // lambda holds a shared pointer that keeps the card alive even if the board has dropped it by
  // then.
  queueQuestion("WarnDiscardQuestTitle", phraseWith("WarnDiscardQuest", {std::to_string(cooldownSeconds() / 60)}),
                {{"Discard", [card](PopupData&) { DiscardSelectedQuest(*card); }}, {"Cancel"}});
}

void MenuLayerHUDQuestBoard::DiscardSelectedQuest(Card& card) {
  // Marked before the quest is cancelled, so that anything Cancel sets off already finds the card
  // leaving.
  card.m_ToBeRemoved = true;
  card.m_QuestData->Cancel();
}

void MenuLayerHUDQuestBoard::ShowHint(const std::shared_ptr<Card>& card) {
  const QuestType& quest = *card->m_QuestData;
  // A complete quest needs no hint. Of the others, those of a type not listed below, such as a
  // cooldown, open nothing.
  if (quest.IsComplete()) return;
  const TechTree& techTree = TechTree::Instance();
  if (quest.Is<QuestTypeGather>())
    techTree.ShowResourceSourcePopup(quest.Data().m_ItemNeeded);
  else if (quest.Is<QuestTypeUpgrade>())
    techTree.ShowBuildingSourcePopup(quest.Data().GetUpgradeTarget()->building, 1);
  else if (quest.Is<QuestTypeBuild>())
    techTree.ShowBuildingSourcePopup(quest.Data().m_ItemNeeded, 1);
  else if (quest.Is<QuestTypePopulation>())
    techTree.ShowPeopleSourcePopup();
}
