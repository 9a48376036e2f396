#include "quests/tutorial/QuestTypeTutorialCompleteQuest.h"

#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/StatsManager.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "world/CampFire.h"

namespace {

MenuLayerHUDQuestBoard& board() { return *findLayer<MenuLayerHUDQuestBoard>(); }
int countClaimedQuests() { return int(StatsManager::Instance().GetStat("QuestComplete")); }

}  // namespace

void QuestTypeTutorialCompleteQuest::Init(const QuestData& data, int createdAtLevel) {
  QuestTypeTutorial::Init(data, createdAtLevel);
  m_QuestID = Data().m_Data;
  m_QuestsCompleted = countClaimedQuests();
  // A bubble that appears now stays hidden until the step reveals speech bubbles at its end. So a villager then has
  // something to say at once.
  MenuLayerHUDProgressIndicators::ForceCharacterMessageRefresh();
}

void QuestTypeTutorialCompleteQuest::Process() {
  QuestTypeTutorial::Process();
  switch (m_Phase) {
    case eCheckQuest:
      return CheckQuest();
    case eHighlightCamp:
      return HighlightCamp();
    case eClaimQuest:
      return ClaimQuest();
    case eShowMessage:
      m_Lesson.AllowAll(board());
      // Reveals all of the step's elements, since it skips the earlier phases when there is nothing to claim.
      Lesson::Reveal({UIElement::eHUD_QuestBoard, UIElement::eHUDCampFire_Notification, UIElement::eHUD_XP,
                      UIElement::eHUD_Notifications, UIElement::eIndicators_CharacterMessages});
      m_Phase = eWaitForMessage;
      return;
    case eWaitForMessage:
      if (Lesson::IsBannerEmpty()) m_Phase = eDone;
      return;
    case eDone:
      Lesson::ClearBanner();
      m_State = Claimed;
      return;
  }
}

void QuestTypeTutorialCompleteQuest::CheckQuest() {
  QuestManager& quests = QuestManager::Instance();
  if (quests.IsQuestComplete(m_QuestID)) {
    Kiv::Debug::LogWarning("QuestTypeTutorialCompleteQuest: Quest already complete. Skipping ", m_QuestID);
    m_Phase = eShowMessage;
  } else if (!quests.InjectQuest(m_QuestID)) {
    Kiv::Debug::LogError("QuestTypeTutorialCompleteQuest: There is no camp quest ", m_QuestID);
    m_Phase = eShowMessage;
  } else {
    for (const auto& quest : quests.GetActiveQuests())
      if (quest->Data().m_Id == m_QuestID && quest->IsComplete()) m_Phase = eHighlightCamp;
  }
}

void QuestTypeTutorialCompleteQuest::HighlightCamp() {
  Lesson::Reveal({UIElement::eHUD_QuestBoard});
  if (!isOnOrOpeningPage(Page::LevelUp)) startPage(Page::HUD);  // the player closes the level-up screen
  const CampFire* fire = CampFire::GetInstance();
  if (!fire || !Lesson::IsBannerEmpty()) return;
  m_Lesson.AllowOnly(board(), MenuLayerHUDQuestBoard::eClaim0);
  m_Lesson.ShowTapIcon();
  Lesson::Reveal({UIElement::eHUDCampFire_Notification});
  SendStepCompleteAnalytic("HighlightCamp");
  m_Phase = eClaimQuest;
  m_ClaimPhase = eWaitForMenu;
}

void QuestTypeTutorialCompleteQuest::ClaimQuest() {
  // A quick player claims before the spot has moved, and a level-up closes the board in the frame of the claim.
  if (countClaimedQuests() > m_QuestsCompleted) return OnClaimed();
  switch (m_ClaimPhase) {
    case eWaitForMenu:
      if (!isOnPage(Page::Quests) || !board().IsFullyOpen()) return PointAtFire();
      m_Lesson.ShowTapIcon(false);
      m_Lesson.SpotOn(Lesson::FindEntity(board(), "Quest0/VAR:QuestBlurb"), 1750, 500);
      SendStepCompleteAnalytic("WaitForMenu");
      m_ClaimPhase = eShowXp;
      return;
    case eShowXp:
      if (m_QuestID == "CampFire001") Lesson::Say("TutorialQuestsMessage2", MenuLayerMessage::eTutorialRight);
      Lesson::Reveal({UIElement::eHUD_XP});
      m_ClaimPhase = eWaitForClaim;
      return;
    case eWaitForClaim:
      if (isOnPage(Page::Quests)) return;
      Lesson::ClearBanner();  // its message explains the board and is shown again when that reopens
      m_Phase = eHighlightCamp;
      return;
  }
}

// The player can move the fire. Once it is selected, the camera has to make room for the quest board.
void QuestTypeTutorialCompleteQuest::PointAtFire() {
  const CampFire* fire = CampFire::GetInstance();
  if (fire && !fire->IsBeingDragged()) m_Lesson.SpotOnWorld(fire->GetPosition());
  if (fire && GameWorld::GetInstance()->GetSelectedBuilding() == fire) m_Lesson.ReleaseCamera();
}

void QuestTypeTutorialCompleteQuest::OnClaimed() {
  m_Lesson.HideSpot();
  m_Phase = eShowMessage;
  SendStepCompleteAnalytic("Claim");
  GameWorld::GetInstance()->RequestAutoSave();
  GameWorld::GetInstance()->CancelCurrentSelection();
}
