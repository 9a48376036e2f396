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

void CameraController::CameraTrackTransform(SceneObject* target) { m_FollowTargetTransform = target; }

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
  } else if (m_FollowTargetTransform) {
    m_MenusHaveTouch = true;
    if (ScrollTowardsWorldPoint(m_FollowTargetTransform->GetPosition(), false)) m_FollowTargetTransform = nullptr;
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
  float aside = 0;  // screen widths
  if (isUpgrade)
    aside = .25f;
  else if (building.UseOffsetCameraWhenSelected())
    aside = -.25f;
  ScrollTowardsWorldPoint(building.GetPosition(), {aside * Drawing::GetSize().x, 0, 0}, false);
}

// ---- steps ----

bool CameraController::ScrollTowardsWorldPoint(Vector3 wp, Vector3 screenOffset, bool requireCentreLock) {
  constexpr float kOffScreenStep = 15;                 // units, towards off-screen targets
  constexpr float kDeadZone = .05f, kArrived = .025f;  // screens
  constexpr float kSpeed = 2;                          // screens per second
  const Vector2 size = Drawing::GetSize(), middle = size * .5f;
  const auto toScreen = [&](Vector3 point) {
    return RTPosToScreenPos(Vector2(m_Camera->WorldToScreen(point)), *m_Camera);
  };
  Vector2 target = toScreen(wp);
  const bool isOutside = target.x < 0 || target.x > size.x || target.y < 0 || target.y > size.y;
  if (isOutside) {
    const Vector3 ground = TouchPlaneRayCast(middle);
    target = toScreen(ground + normalised(wp - ground) * kOffScreenStep);
  }
  Vector2 way = middle + Vector2(screenOffset) - target;
  if (!requireCentreLock && !isOutside) {
    if (std::abs(way.x) < size.x * kDeadZone) way.x = 0;
    if (std::abs(way.y) < size.y * kDeadZone) way.y = 0;
  }
  const float left = glm::length(way);
  const float step = Clock::GetDelta() * size.y * kSpeed * std::min(left / size.x, 1.f);
  CameraUtils::DragCamera(*m_Camera, m_TouchPlane, middle, middle - normalised(way) * std::min(left, step),
                          m_DragMomentum, m_MomentumReductionRate, m_MomentumAccumulationRate);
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
