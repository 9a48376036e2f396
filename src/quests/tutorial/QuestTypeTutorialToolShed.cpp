/*
 * Points at the tool shed until its page is open, then explains the panel by a spot on its first
 * row. Process runs one phase per frame, and the input limit that WaitForBuilding sets with
 * AllowOnly lasts until HighlightAxe calls AllowAll.
 */
#include "quests/tutorial/QuestTypeTutorialToolShed.h"

#include "core/shell/GameWorld.h"
#include "hud/panels/MenuLayerHUDToolShed.h"
#include "screens/Pages.h"
#include "world/Building.h"

namespace {

constexpr int kShedLevel = 2;

MenuLayerHUDToolShed& toolShedPanel() { return *findLayer<MenuLayerHUDToolShed>(); }

}  // namespace

void QuestTypeTutorialToolShed::Process() {
  QuestType::Process();
  if (m_Phase == eWaitForBuilding)
    WaitForBuilding();
  else if (m_Phase == eHighlightAxe)
    HighlightAxe();
  else
    m_State = Claimed;
}

void QuestTypeTutorialToolShed::WaitForBuilding() {
  Lesson::Reveal({UIElement::eMenu_ToolShed});
  if (!m_ToolShed) m_ToolShed = GameWorld::GetInstance()->FindBuildingByID("ToolShed");
  // A shed of level 1 returns here in every frame, one of level 2 goes on.
  if (!m_ToolShed || m_ToolShed->GetLevel() < kShedLevel) return;

  // A destroyed shed offers only its repair, for which no villager may be free.
  if (m_Lesson.MayLeadPlayer(m_ToolShed.Get()) && !m_ToolShed->IsDestroyed()) {
    m_Lesson.ShowTapIcon();
    m_Lesson.SpotOnWorld(m_ToolShed->GetPosition(), m_ToolShed->GetGridSize().x);
    Lesson::SpotBehindMessages();
    return;
  }
  // Reached when the player may not be led or the shed is destroyed, so the spot in the world must
  // not linger.
  m_Lesson.HideSpot();
  if (!isOnPage(Page::ToolShed)) return;
  m_Lesson.AllowOnly(toolShedPanel(), MenuLayerHUDToolShed::eDummy);
  Lesson::Say("TutorialToolShed", MenuLayerMessage::eTutorialBottom);
  m_Phase = eHighlightAxe;
}

void QuestTypeTutorialToolShed::HighlightAxe() {
  Lesson::BlockWorldTouches();
  // Checked in every frame, so the spot goes when the player leaves the page and returns with it.
  if (isOnPage(Page::ToolShed))
    m_Lesson.SpotOn(Lesson::FindEntity(toolShedPanel(), "Row0/HUD_BuildItem_ThumbFrame"));
  else
    m_Lesson.HideSpot();
  if (!Lesson::IsSpotInPosition() || !Lesson::IsBannerEmpty()) return;
  m_Lesson.AllowAll(toolShedPanel());
  m_Lesson.HideSpot();
  m_Phase = eDone;
}
