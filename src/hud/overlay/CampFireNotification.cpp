#include "hud/overlay/CampFireNotification.h"

#include <string>

#include "Kiv/Menus/Navigation.h"
#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/GameWorld.h"
#include "hud/overlay/OverlayView.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeWait.h"
#include "world/CampFire.h"

CampFireNotification::CampFireNotification(const SceneBinder& scene, SVGEntity& root)
    : m_Root(root), m_Label(scene.Get<SVGText>("VAR:Tasks")), m_Icon(scene.Get<SVGImage>("Quests")) {
  m_Bubble.Measure(m_Root, scene.Get("WishesBadge"));  // the bounds of the root also include its origin
  m_Root.SetVisible(false);
}

void CampFireNotification::Update(float delta) {
  constexpr float kRefreshSeconds = 3;
  const CampFire* fire = CampFire::GetInstance();
  if (!fire) m_Enabled = false;
  if (!fire || !QuestManager::Instance().GetElementVisibility(UIElement::eHUDCampFire_Notification)) return;
  m_RefreshTimer -= delta;
  if (m_RefreshTimer > 0) return;
  m_RefreshTimer = kRefreshSeconds;

  int total = 0, done = 0;
  const auto quests = QuestManager::Instance().GetActiveQuests();  // a copy, since IsComplete may raise events
  for (const auto& quest : quests) {
    if (dynamic_cast<const QuestTypeWait*>(quest.get())) continue;
    total++;
    if (quest->IsComplete()) done++;
  }
  m_Enabled = total > 0 && !fire->HasHarvestAction();
  m_Label.SetText(std::to_string(done) + "/" + std::to_string(total));
  if (done != m_CompletedCount) m_Icon.SetTexture(done > 0 ? "QuestsDone.png" : "Quests.png");
  m_CompletedCount = done;
}

void CampFireNotification::Place(const OverlayView& view, BubbleSpacing& spacing) {
  const CampFire* fire = CampFire::GetInstance();
  const bool isShown = fire && m_Enabled && !fire->IsShowingContextMenu();
  m_Root.SetVisible(isShown);
  if (!isShown) return;
  view.Place(m_Root, fire->GetPosition() + Vector3(0, 4, 0));
  spacing.Add(m_Bubble, view.IsOnScreen(fire->GetPosition()));
}

// The corners of its bounds are transparent, so a tap there is meant for the building behind the badge.
bool CampFireNotification::HandleTap(Vector2 point) {
  CampFire* fire = CampFire::GetInstance();
  if (!fire || !m_Root.IsShown() || !m_Bubble.Contains(point) || peekMenuEvent() != 0) return false;
  GameWorld::GetInstance()->SelectBuilding(fire, true);
  return true;
}
