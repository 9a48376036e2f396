/*
 * Explains scavenging when the player selects a building that allows it, and until then points at
 * such a building now and then. One timer counts down to the next hint and a second one limits how
 * long the hint stays. Selecting a scavenging spot ends the step at any level, while the hints
 * need a minimum level and an empty selection.
 */
#include "quests/tutorial/QuestTypeTutorialScavenging.h"

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/CameraController.h"
#include "villagers/jobs/ScavengableBuilding.h"
#include "world/WeatherManager.h"

namespace {

constexpr int kFirstLevelWithScavengingHints = 3;
constexpr float kSecondsBetweenHints = 20, kHintSeconds = 3.5f;
constexpr float kHUDMargin = .15f;  // share of the screen's height

bool isScavengingSpot(const Ref<Building>& building) { return dynamic_cast<ScavengableBuilding*>(building.Get()); }

// Near the edges the HUD would cover the position, and the hint would point at a button.
bool isInView(Vector3 position) {
  const Vector3 seen = CameraController::GetInstance()->GetCamera()->WorldToViewport(position);
  // The side margin is scaled to be as wide in pixels as the upper and lower ones. At 1600 by 800
  // it is .15 * 800 / 1600 = .075, so x may run from .075 to .925 and y from .15 to .85.
  const Vector2 size = Drawing::GetSize(), margin(kHUDMargin * size.y / size.x, kHUDMargin);
  return seen.x >= margin.x && seen.x <= 1 - margin.x && seen.y >= margin.y && seen.y <= 1 - margin.y;
}

}  // namespace

void QuestTypeTutorialScavenging::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Reveal({UIElement::eContext_Remove});
}

void QuestTypeTutorialScavenging::Process() {
  QuestType::Process();
  const Ref<Building>& selected = GameWorld::GetInstance()->GetSelectedBuilding();
  if (isScavengingSpot(selected)) {
    Lesson::Say("TutorialScavenging", MenuLayerMessage::eTutorialBottom);
    m_Lesson.HideSpot();
    m_State = Claimed;
    return;
  }
  if (!selected && Economy::Instance().XpLevelTruncated() >= kFirstLevelWithScavengingHints) {
    m_PromptTimer -= Clock::GetDelta();
    // The lesson on storms begins a few seconds after its storm, and ends by asking for a repair. Both come first.
    if (WeatherManager::Instance().IsWeatherEventActive()) m_PromptTimer = kSecondsBetweenHints;
    if (m_PromptTimer <= 0) PointAtASpot();
  }

  // Zero means that no hint is showing.
  if (m_EndPromptTimer <= 0) return;
  m_EndPromptTimer -= Clock::GetDelta();
  // The hint also ends early when leading the player is no longer allowed, the building is gone,
  // or the camera has moved it out of view.
  const bool canStay = m_Lesson.MayLeadPlayer() && m_CurrentHighlight && isInView(m_CurrentHighlight->GetPosition());
  if (canStay && m_EndPromptTimer > 0) return;
  m_EndPromptTimer = 0;
  m_Lesson.HideSpot();
}

void QuestTypeTutorialScavenging::PointAtASpot() {
  // Restarted before the checks, so an attempt that finds nothing to point at is repeated only
  // after another 20 seconds.
  m_PromptTimer = kSecondsBetweenHints;
  if (!m_Lesson.MayLeadPlayer()) return;
  // Takes the first spot in view in the order of the world's list, not the nearest.
  for (const Ref<Building>& building : GameWorld::GetInstance()->GetAllBuildings()) {
    if (!isScavengingSpot(building) || !isInView(building->GetPosition())) continue;
    m_Lesson.ShowTapIcon();
    m_Lesson.SpotOnWorld(building->GetPosition(), Lesson::kSpotRadius, true);
    m_CurrentHighlight = building;
    m_EndPromptTimer = kHintSeconds;
    return;
  }
}
