/*
 * Leads the player to the upgrade panel of one building and explains it hint by hint. Process
 * looks the building up until it is found, and WaitForUpgradeMenu pulses the build controls until
 * the panel is open. ShowNextHint then advances one phase at a time while the panel stays shown.
 * Closing the panel in any of those phases goes through LeavePanel back to the first phase, where
 * IsBuildingDone decides between finishing and starting over.
 */
#include "quests/tutorial/QuestTypeTutorialUpgrade.h"

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDUpgrade.h"
#include "screens/Pages.h"
#include "world/Building.h"

namespace {

constexpr float kLastMessageSeconds = 5;

MenuLayerHUDUpgrade& upgradePanel() { return *findLayer<MenuLayerHUDUpgrade>(); }

// Having no data for the next level counts as unable to pay. For a building of level 1, the cost
// checked is that of level 2.
bool canPayForUpgrade(const Building& building) {
  const EconomyLevelData* next = building.GetEconomyDataForLevel(building.GetLevel() + 1);
  return next && Economy::Instance().HasResourcesToBuy(next, false);
}

}  // namespace

void QuestTypeTutorialUpgrade::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  using enum UIElement;
  Lesson::Reveal({eHUD_XP, eHUD_Premium, eHUD_Coins, eHUD_Alert, eHUD_Settings, eHUD_Inbox, eHUD_SeasonPips,
                  eHUD_People, eHUD_Achievements, eHUD_Notifications});
}

void QuestTypeTutorialUpgrade::Process() {
  QuestType::Process();
  if (!m_Building) m_Building = GameWorld::GetInstance()->FindBuildingByID(m_Data->m_Data);
  if (m_Phase == eWaitForUpgradeMenu) {
    if (m_Building) WaitForUpgradeMenu();
  } else if (!IsItsPanelShown()) {
    LeavePanel();
  } else {
    Lesson::BlockWorldTouches();
    // The last message runs on a timer, so eWaitForConfirm needs only the spot in position and
    // does not wait for the banner to empty.
    if (Lesson::IsSpotInPosition() && (Lesson::IsBannerEmpty() || m_Phase == eWaitForConfirm)) ShowNextHint();
  }
}

bool QuestTypeTutorialUpgrade::IsBuildingDone() const {
  // True from the moment the upgrade starts, and still true at level 2 when it is over. The
  // building must not be null here; Process checks that before the first phase runs.
  return m_Building->IsInBuildOrUpgradeState() || m_Building->GetLevel() > 1;
}

bool QuestTypeTutorialUpgrade::IsItsPanelShown() const {
  return isOnPage(Page::Upgrade) && m_Building && GameWorld::GetInstance()->GetSelectedBuilding() == m_Building;
}

void QuestTypeTutorialUpgrade::WaitForUpgradeMenu() {
  if (IsBuildingDone()) return Finish();
  m_Lesson.PulseBuildCard(m_Data->m_Data);
  m_Lesson.PulseBuildButton(-1);
  // The hints aim at entities of the panel, so the page change must be over and the panel open
  // first.
  if (!IsItsPanelShown() || isChangingPage() || !upgradePanel().IsOpen()) return;

  // The panel stays limited to eDummy through the next two hints; the cost hint widens this to the
  // upgrade button or to everything.
  m_Lesson.AllowOnly(upgradePanel(), MenuLayerHUDUpgrade::eDummy);
  Lesson::Say(m_Data->m_Data == "Store" ? "TutorialUpgradeStore1" : "TutorialUpgradeToolShed1",
              MenuLayerMessage::eTutorialRight);
  m_Lesson.SpotOn(Lesson::FindEntity(upgradePanel(), "Benefit"), 550);
  m_Phase = eHighlightBenifit;
}

void QuestTypeTutorialUpgrade::ShowNextHint() {
  switch (m_Phase) {
    case eHighlightBenifit:
      m_Lesson.SpotOn(Lesson::FindEntity(upgradePanel(), "Dialog_BG2"), 850, 750);
      Lesson::Say("TutorialUpgrade1", MenuLayerMessage::eTutorialRight);
      m_Phase = eHighlightItems;
      return;
    case eHighlightItems:
      Lesson::Say("TutorialUpgrade2", MenuLayerMessage::eTutorialRight);
      m_Lesson.SpotOn(Lesson::FindEntity(upgradePanel(), "Time"), 600, 250);
      m_Phase = eHighlightCost;
      return;
    case eHighlightCost:
      // The exit must work when the upgrade is still locked or the player cannot pay for it.
      if (Lesson::FindEntity(upgradePanel(), "Upgrade_Null").IsVisible() && canPayForUpgrade(*m_Building))
        m_Lesson.AllowOnly(upgradePanel(), MenuLayerHUDUpgrade::eUpgrade);
      else
        m_Lesson.AllowAll(upgradePanel());
      Lesson::Say("TutorialUpgrade3", MenuLayerMessage::eTutorialRight, kLastMessageSeconds);
      m_Phase = eWaitForConfirm;
      return;
    case eWaitForConfirm:
      m_Lesson.HideSpot();
      m_Phase = eDone;
      return;
    case eWaitForUpgradeMenu:
    case eDone:
      return;
  }
}

// The first phase then finds out whether the upgrade has begun.
void QuestTypeTutorialUpgrade::LeavePanel() {
  // Clears the banner, the spot and the input limit, since the panel can close in the middle of a
  // hint.
  Lesson::ClearBanner();
  m_Lesson.HideSpot();
  m_Lesson.AllowAll(upgradePanel());
  m_Phase = eWaitForUpgradeMenu;
}

void QuestTypeTutorialUpgrade::Finish() {
  m_Lesson.StopPulsingBuildCard();
  m_Lesson.StopPulsingBuildButton();
  Lesson::Reveal({UIElement::eMenu_StoreHouse});
  m_State = Claimed;
}
