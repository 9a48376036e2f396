#include <algorithm>

#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "presentation/camera/CameraController.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

// ---- what to look at ----

void CameraController::SetFocusOnLocation(bool /*focus*/, Vector3 worldPos, bool autoRelease) {
  m_FocusOnLocation = worldPos;
  m_ShouldFocusOnLocationAutoRelease = autoRelease;
  m_ShouldFocusOnLocation = true;
}

void CameraController::SetFocusOnCharacter(AICharacter* character) {
  m_FocusOnCharacter = character;
  m_FocusOnCharacterReached = false;
  m_ShouldFocusOnLocation = false;
}

void CameraController::CameraTrackTransform(const SceneObject* target) {
  m_ScrollTarget = target ? std::optional(target->GetPosition()) : std::nullopt;
}

// Serves the focus request with the highest priority. Blocking requests also suppress touches.
void CameraController::ProcessAutoScroll() {
  if (MenuLayerHUDLevelUp::IsShowing()) return;  // that screen moves the camera itself
  const GameWorld* world = GameWorld::GetInstance();
  if (m_ShouldFocusOnLocation) {
    m_MenusHaveTouch |= m_ShouldFocusOnLocationAutoRelease;
    const bool hasArrived = ScrollTowardsWorldPoint(m_FocusOnLocation, false);
    m_ShouldFocusOnLocation = !hasArrived || !m_ShouldFocusOnLocationAutoRelease;
  } else if (m_FocusOnCharacter) {
    m_FocusOnCharacterReached = ScrollTowardsWorldPoint(m_FocusOnCharacter->GetPosition(), true);
  } else if (m_ScrollTarget) {
    m_MenusHaveTouch = true;
    if (ScrollTowardsWorldPoint(*m_ScrollTarget, false)) m_ScrollTarget.reset();
  } else if (world && world->GetSelectedBuilding()) {
    ScrollToSelectedBuilding(*world->GetSelectedBuilding());
  }
}

// Keeps the building clear of its panel, which is on the left for an improvement and otherwise on the right. Some
// buildings have no panel but this one.
void CameraController::ScrollToSelectedBuilding(const Building& building) {
  const MenuRoot* menus = MenuRoot::Instance();
  const bool isUpgrade =
      menus && (menus->IsChangingMenu() ? menus->GetNextMenuName() : menus->GetCurrentMenuName()) == Page::Upgrade;
  Vector3 aside(0);
  if (isUpgrade)
    aside = -GetOffsetBesidePanel();
  else if (building.UseOffsetCameraWhenSelected())
    aside = GetOffsetBesidePanel();
  ScrollTowardsWorldPoint(building.GetPosition(), aside, false);
}

// A quarter of the screen. A wider window needs no more, because panels grow with its height only, and a building at
// the coast would leave most of it to the open sea.
Vector3 CameraController::GetOffsetBesidePanel() {
  const Vector2 size = Drawing::GetSize();
  return {-.25f * std::min(size.x, size.y * 16 / 9), 0, 0};
}

// ---- steps ----

// Moves the view along the straight line that brings the point to `goal`, and as fast in a wide window as in others.
bool CameraController::ScrollTowardsWorldPoint(Vector3 wp, Vector3 screenOffset, bool requireCentreLock) {
  constexpr float kFarthest = 25;                      // units; points further away may lie behind the camera
  constexpr float kDeadZone = .05f, kArrived = .025f;  // screens
  constexpr float kRate = 1.125f;                      // part of the way that is covered in a second
  constexpr float kTopSpeed = 2;                       // screen heights per second
  const Vector2 size = Drawing::GetSize(), goal = size * .5f + Vector2(screenOffset);
  const Vector3 ground = TouchPlaneRayCast(goal);
  const Vector3 target = ground + normalised(wp - ground) * std::min(distance(wp, ground), kFarthest);
  Vector2 way = goal - RTPosToScreenPos(Vector2(m_Camera->WorldToScreen(target)), *m_Camera);
  if (!requireCentreLock) {
    if (std::abs(way.x) < size.x * kDeadZone) way.x = 0;
    if (std::abs(way.y) < size.y * kDeadZone) way.y = 0;
  }
  const float left = glm::length(way);
  const float step = Clock::GetDelta() * std::min(left * kRate, size.y * kTopSpeed);
  CameraUtils::DragCamera(*m_Camera, m_TouchPlane, goal, goal - normalised(way) * step, m_DragMomentum,
                          m_MomentumReductionRate, m_MomentumAccumulationRate);
  m_AutoScrollUsedThisFrame = true;
  return left < size.y * kArrived;
}

void CameraController::ZoomToDefaultRatio(float delta, float speed) {
  m_Camera->m_FieldOfView = lerp(m_Camera->m_FieldOfView, m_DefaultFOV, delta * speed);
  Zoom(Drawing::GetSize() * .5f, 0);
}

void CameraController::RotateTowardsNorth(float delta, float speed) {
  m_ForwardYRot += GetViewBearing() * clamp01(delta * speed);
  ApplyRotation(Drawing::GetSize() * .5f);
}

// ---- shake ----

void CameraController::TriggerCameraShake(float duration, float maxOffset, bool allowWhenDragging) {
  // A shake would start only after the scripted flight, and then reset the camera to a stale position.
  if (m_CreditsOverride || m_TutorialOverride) return;
  const GameWorld* world = GameWorld::GetInstance();
  if ((m_Dragging && !allowWhenDragging) || (world && world->GetDraggingBuilding())) return;
  if (m_CameraShakeTimeLeft <= 0) m_PreCameraShakePosition = GetObject().GetLocalPosition();
  m_CameraShakeMaxOffset = maxOffset;
  m_CameraShakeTimeLeft = duration;
}

void CameraController::ProcessCameraShake() {
  if (m_CameraShakeTimeLeft <= 0) return;
  m_CameraShakeTimeLeft -= Clock::GetDelta();
  Vector3 target = m_PreCameraShakePosition + Random::InsideUnitSphere() * m_CameraShakeMaxOffset;
  // Otherwise repeated shakes would make the height drift.
  if (m_CameraShakeTimeLeft <= 0) target.y = m_PreCameraShakePosition.y;
  GetObject().SetLocalPosition(target);
}

// ---- from a scripted flight back to normal play ----

void CameraController::TriggerBlendIntoNormalMode() {
  m_BlendOutInterp = 0;
  m_BlendingOutCamera = true;
  m_BlendOutPosition = GetObject().GetPosition();
  m_BlendOutRotation = GetObject().GetRotation();
  m_BlendOutFOV = m_Camera->m_FieldOfView;
}

void CameraController::ProcessBlend() {
  constexpr float kSpeed = .5f;  // blend progress per second
  if (!m_BlendingOutCamera) return;
  m_BlendOutInterp = std::min(m_BlendOutInterp + Clock::GetDelta() * kSpeed, 1.f);
  m_BlendingOutCamera = m_BlendOutInterp < 1;
  SceneObject& eye = GetObject();
  Vector3 position = eye.GetPosition(), angles = toEuler(eye.GetRotation());
  position.y = m_DefaultCameraHeight;  // a flight may end at any height
  eye.SetPosition(lerp(m_BlendOutPosition, position, m_BlendOutInterp));
  eye.SetRotation(nlerp(m_BlendOutRotation, fromEuler(angles.x, m_ForwardYRot, angles.z), m_BlendOutInterp));
  m_Camera->m_FieldOfView = lerp(m_BlendOutFOV, m_Camera->m_FieldOfView, m_BlendOutInterp);
}
