/*
 * Shows one closing message when four lessons are complete. If they already are in Init(), the
 * quest is claimed without the message. Otherwise each quest completion repeats the check, and
 * Process() then waits for an empty banner and a moment at which popups are allowed.
 */
#include "quests/tutorial/QuestTypeTutorialHandOver.h"

#include <algorithm>

#include "core/framework/events/GameEvents.h"
#include "core/shell/PlayerProfile.h"
#include "quests/QuestManager.h"
#include "quests/tutorial/Lesson.h"

void QuestTypeTutorialHandOver::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  if (HasMetConditions())
    m_Phase = eDone;
  else
    Lesson::Listen({this, &QuestTypeTutorialHandOver::OnQuestComplete}, GameEvents::GAME_EVENT_QUEST_COMPLETE);
}

void QuestTypeTutorialHandOver::Process() {
  QuestType::Process();
  if (m_Phase == eWaiting || !Lesson::IsBannerEmpty()) return;
  // The claim waits for the banner as well, so after Say() the quest stays open until the message
  // is gone.
  if (m_Phase == eDone) {
    m_State = Claimed;
  } else if (PlayerProfile::Instance().IsSafeToShowPopup()) {
    Lesson::Say("TutorialHandOver", MenuLayerMessage::eTutorialBottom);
    m_Phase = eDone;
  }
}

bool QuestTypeTutorialHandOver::HasMetConditions() {
  constexpr const char* kLessons[] = {"TutorialKitchenCraftin", "TutorialBuildKitchen", "TutorialWorkshopCrafting",
                                      "TutorialBuildWorkshop"};
  return std::ranges::all_of(kLessons,
                             [](const char* id) { return QuestManager::Instance().IsTutorialQuestComplete(id); });
}

void QuestTypeTutorialHandOver::OnQuestComplete() {
  if (m_Phase == eWaiting && HasMetConditions()) m_Phase = eShowMessage;
}
