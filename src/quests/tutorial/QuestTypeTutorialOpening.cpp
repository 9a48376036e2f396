/*
 * Plays the opening as a chain of phases, moved on by Process once a frame. Each frame the
 * subclass first moves the camera, then the current phase checks whether it may hand over to the
 * next. Subclasses supply the camera work and the placing of the villagers, while the order of
 * events, the messages and the switches for load screen, auto-save and cheering are kept here.
 */
#include "quests/tutorial/QuestTypeTutorialOpening.h"

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "engine/base/Clock.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"

namespace {

constexpr float kMsgTimeLong = 6, kMsgTimeShort = 3;  // seconds
constexpr Vector3 kRocks{16.78f, 3.25f, -6.64f};

void holdLoadScreen(bool held) { QuestManager::Instance().SetShouldShowLoading(held); }

void suspendAutoSave(bool suspended) {
  if (GameWorld* world = GameWorld::GetInstance()) world->SetAutoSave(!suspended);
}

bool isLanguageChosen() { return PlayerProfile::Instance().GetLanguage() != PlayerProfile::eNotSet; }

}  // namespace

// A loaded step is initialised again after its state was read. One that was saved as finished is never processed, so it
// must not hold the load screen.
void QuestTypeTutorialOpening::Init(const QuestData& data, int createdAtLevel) {
  QuestTypeTutorial::Init(data, createdAtLevel);
  m_Lesson.Set(holdLoadScreen, !IsComplete());
}

void QuestTypeTutorialOpening::Process() {
  QuestTypeTutorial::Process();
  // Repeated each frame from the phase. The frame that claims the step has already turned
  // auto-save on again here, before eFinish is processed.
  m_Lesson.Set(suspendAutoSave, m_Phase != eFinish);
  // Until a villager exists neither camera nor phases run, so StartUp cannot release the load
  // screen too early. The first villager then stands for the group: its arrival alone ends both
  // walks.
  if (!m_CharacterToFollow) {
    m_AllAI = Lesson::GetVillagers();
    if (m_AllAI.empty()) return;
    m_CharacterToFollow = m_AllAI.front();
  }
  ProcessCamera();
  ProcessPhase();
}

void QuestTypeTutorialOpening::ProcessPhase() {
  switch (m_Phase) {
    case eStartUp:
      return StartUp();
    case eCheckLangauge:
      return CheckLanguage();
    case eShowLanguage:
      if (!MenuLayerLoadScreen::GetInstance()->IsFullyHidden()) return;
      startPage(Page::LanguageSelect);
      m_Phase = eWaitForLanguage;
      return;
    case eWaitForLanguage:
      if (isLanguageChosen()) m_Phase = eMoveAIToRocks;
      return;
    case eMoveAIToRocks:
      return MoveAIToRocks();
    case eTrackAIToRocks:
      if (m_CharacterToFollow->IsTravelling()) return;
      m_Lesson.Set(AICharacter::SetGlobalCelebration, true);
      return Advance("TrackAIToRocks", eWaitForAI);
    case eWaitForAI:
      // The timer starts at the subclass's cheering time. With .5 seconds and frames of .2 it
      // reads .3, .1, then -.1, and the third frame ends the cheering.
      m_PhaseTimer -= Clock::GetDelta();
      if (m_PhaseTimer > 0) return;
      m_Lesson.Set(AICharacter::SetGlobalCelebration, false);
      return Advance("WaitForAI", eMoveAIToCamp);
    case eMoveAIToCamp:
      return MoveAIToCamp();
    case eTrackAIToCamp:
      // The order matters: HandOverCamera is asked only after the villager has arrived and the
      // last message is gone.
      if (!m_CharacterToFollow->IsTravelling() && Lesson::IsBannerEmpty() && HandOverCamera())
        Advance("TrackAIToCamp", eFinish);
      return;
    case eFinish:
      m_State = Claimed;
      return;
  }
}

void QuestTypeTutorialOpening::StartUp() {
  Lesson::SpotBehindMessages();
  PlaceVillagers();
  m_Lesson.Set(holdLoadScreen, false);
  Advance("StartUp", eCheckLangauge);
}

void QuestTypeTutorialOpening::CheckLanguage() {
  // While the language page is open nothing advances. Otherwise a language chosen earlier skips
  // both language phases.
  if (!isOnPage(Page::LanguageSelect)) Advance("CheckLangauge", isLanguageChosen() ? eMoveAIToRocks : eShowLanguage);
}

// The player profile shows the purchase warning by itself.
void QuestTypeTutorialOpening::MoveAIToRocks() {
  if (!PlayerProfile::Instance().HasSeenIAPWarning()) return;
  m_Lesson.SetLetterBox(true);
  // Each villager gets a random point of its own, so that they do not all head for the same spot.
  for (const Ref<AICharacter>& villager : m_AllAI)
    if (villager) BringToRocks(*villager, GetFuzzyPoint(kRocks, .15f));
  for (const char* tag : {"Story1_1", "Story1_2", "Story1_3"})
    Lesson::Say(tag, MenuLayerMessage::eNarrator, kMsgTimeLong);
  Lesson::Say("Story1_4", MenuLayerMessage::eNarrator, kMsgTimeShort);
  Advance("MoveAIToRocks", eTrackAIToRocks);
}

void QuestTypeTutorialOpening::MoveAIToCamp() {
  for (const Ref<AICharacter>& villager : m_AllAI)
    if (villager) villager->MoveToLocation(GetFuzzyPoint(m_FocalPoint, .2f));
  Lesson::Say("Story1_5", MenuLayerMessage::eObjective, kMsgTimeLong);
  Advance("MoveAIToCamp", eTrackAIToCamp);
}

// The event names the step that has just ended, not the next one. Phases that set m_Phase directly
// send no event.
void QuestTypeTutorialOpening::Advance(const char* stepEvent, Phase next) {
  SendStepCompleteAnalytic(stepEvent);
  m_Phase = next;
}

// For kRocks and a share of .15, x lies within about 2.52 of 16.78 and z within about 1 of -6.64.
// The height is kept exactly.
Vector3 QuestTypeTutorialOpening::GetFuzzyPoint(Vector3 centre, float share) {
  const float x = GetFuzzyFloat(centre.x, share);
  return {x, centre.y, GetFuzzyFloat(centre.z, share)};
}
