/*
 * Guides the player from selecting a damaged building to its repair button, then explains the
 * damage. The selection event starts the lesson and Process carries it on: a message, a spot on
 * the button, and a last message once the repair page is open or the repair runs. If the player
 * strays from that path, ResetQuest returns to waiting, so the next damaged building that is
 * selected starts it again.
 */
#include "quests/tutorial/QuestTypeTutorialRepairBuilding.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Numbers.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "screens/Pages.h"
#include "world/Building.h"

void QuestTypeTutorialRepairBuilding::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialRepairBuilding::OnSelectedBuilding},
                 GameEvents::GAME_EVENT_ID_SELECT_BUILDING);
  OnSelectedBuilding();  // the tap that ended the storm's lesson may have selected the damaged tool shed
}

void QuestTypeTutorialRepairBuilding::OnSelectedBuilding() {
  // Selections made during the lesson are ignored here; CanReachRepair notices them instead.
  if (m_Phase != eWaitForMenu) return;
  m_SelectedBuilding = GameWorld::GetInstance()->GetSelectedBuilding();
  if (!m_SelectedBuilding || !m_SelectedBuilding->ShouldShowRepairOption()) return;
  // Somebody on the way to the upgrade page is left alone, and the step keeps waiting.
  if (isOnPage(Page::Upgrade) || MenuRoot::Instance()->GetNextMenuName() == Page::Upgrade) return;
  m_Phase = eFocusOnBuilding;
  startPage(Page::HUD, isChangingPage());  // in place of the panel that the building has just asked for
}

void QuestTypeTutorialRepairBuilding::Process() {
  QuestType::Process();
  // Relies on the order of the enum: the phases between waiting and done are the ones that block
  // touches.
  if (m_Phase > eWaitForMenu && m_Phase < eDone) Lesson::BlockWorldTouches();
  switch (m_Phase) {
    case eWaitForMenu:
      // The player found the repair page unaided. Going to this phase skips the guidance, and the
      // next frame explains the damage.
      if (isOnPage(Page::Repair)) m_Phase = eWaitForReapir;
      return;
    case eFocusOnBuilding:
      Lesson::SpotBehindMessages();
      // The camera may have moved the building to the left, out from under its panel.
      Lesson::Say("TutorialRepairBuilding1", MenuLayerMessage::eTutorialRight);
      m_Phase = eHighlightRepair;
      return;
    case eHighlightRepair:
    case eWaitForReapir:
      // Only the highlight waits for the first message to be read. After that the player's
      // progress is checked every frame.
      if (m_Phase == eHighlightRepair && !Lesson::IsBannerEmpty()) return;
      if (HasReachedRepair())
        ExplainDamage();
      else if (CanReachRepair())
        HighlightRepair();
      else
        ResetQuest();
      return;
    case eDone:
      m_State = Claimed;
      return;
  }
}

bool QuestTypeTutorialRepairBuilding::HasReachedRepair() const {
  // The second test covers a repair that is running while its page is not open.
  return isOnPage(Page::Repair) || (m_SelectedBuilding && m_SelectedBuilding->IsBeingRepaired());
}

bool QuestTypeTutorialRepairBuilding::CanReachRepair() const {
  // A page change counts as well, because the lesson itself may have just started one to the HUD.
  if (!isOnPage(Page::HUD) && !isChangingPage()) return false;  // a level-up, for example, has replaced the page
  return m_SelectedBuilding && m_SelectedBuilding == GameWorld::GetInstance()->GetSelectedBuilding() &&
         m_SelectedBuilding->ShouldShowRepairOption();
}

void QuestTypeTutorialRepairBuilding::HighlightRepair() {
  if (m_Phase != eHighlightRepair) return;  // the spot is on the button already
  const MenuLayerHUDContext& menu = *findLayer<MenuLayerHUDContext>();
  SVGEntity* button = menu.FindContextButton("Repair");
  // The button may be absent or the menu still opening. The phase stays the same, so the next
  // frame tries again.
  if (!button || !menu.IsFullyOpen()) return;
  m_Lesson.ShowTapIcon();
  m_Lesson.SpotOn(*button);
  m_Phase = eWaitForReapir;
}

void QuestTypeTutorialRepairBuilding::ExplainDamage() {
  std::string percent;
  appendNumber(percent, SettingsDatabase::Instance().GetFloatSetting("DamageBrokenBuildingThreshPercent"));
  MenuLayerMessage::QueueMessage("TutorialRepairBuilding2", MenuLayerMessage::eTutorialBottom,
                                 MenuLayerMessage::kUntilTapped, "", percent);
  m_Lesson.HideSpot();
  m_Phase = eDone;
}

void QuestTypeTutorialRepairBuilding::ResetQuest() {
  m_Lesson.HideSpot(true);
  // Without this, the message of the abandoned attempt would stay up while the step is waiting
  // again.
  Lesson::ClearBanner();
  m_Phase = eWaitForMenu;
}
