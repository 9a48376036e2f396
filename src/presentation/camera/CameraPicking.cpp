#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/input/InputManager.h"
#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/ground/Colliders.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "presentation/camera/CameraController.h"
#include "presentation/land/FogOfWar.h"
#include "quests/rewards/RewardCrate.h"
#include "villagers/fishing/FishingJetty.h"
#include "world/Building.h"

Building* CameraController::RayCastPick(Vector2 screenPos) {
  const Ray ray = ScreenPointToRay(screenPos);
  bool isUnderFog = false;
  const Collider* nearest = nullptr;
  float distance = 0;
  for (const Collider::Hit& hit : RayCasts::All(ray)) {
    const SceneObject& object = hit.collider->GetObject();
    Building* building = object.GetComponentHereOrInParent<Building>();
    if (building && building->IsPlacedInInvalidLocation()) return building;  // even if it is occluded
    isUnderFog |= object.GetComponent<FogOfWar>() != nullptr;
    if (nearest && distance <= hit.distance) continue;
    nearest = hit.collider;
    distance = hit.distance;
  }
  if (!nearest) return nullptr;

  const SceneObject& object = nearest->GetObject();
  if (FishingJetty* jetty = object.GetComponent<FishingJetty>(); jetty && !isUnderFog) jetty->OnTap();
  if (RewardCrate* crate = object.GetComponent<RewardCrate>(); crate && crate->OnTap()) return nullptr;
  return isUnderFog ? nullptr : object.GetComponentHereOrInParent<Building>();
}

void CameraController::OpenTouchedBuilding(const Ref<Building>& building) {
  const TouchData& touch = GetTouchData()[0];
  if (!building || MenuControllers::IsTouchClaimed() || !MenuLayerHUDProgressIndicators::IsTouchOnIsland() ||
      (!touch.touchDown && !touch.releaseThisFrame))
    return;
  const auto isBuilding = [&](const Collider::Hit& hit) {
    return hit.collider->GetObject().GetComponentHereOrInParent<Building>() == building;
  };
  if (std::ranges::none_of(RayCasts::All(ScreenPointToRay(Vector2(touch.position))), isBuilding)) return;
  GameWorld::GetInstance()->OnCameraTapBuilding(building);
  SetMenusHasTouch();  // otherwise the finger deselects the building when it lifts
}

// Desktop players double-click by habit. By the second click the camera has moved, so something else may be there.
bool CameraController::IsSecondClick(const TouchData& touch) const {
  constexpr float kMaxPause = .4f, kMaxDistance = 10;  // seconds, pixels
  return m_LastSelectedBuilding && m_TimeSinceSelection <= kMaxPause &&
         distance(Vector2(touch.position), m_SelectionTouchPos) <= kMaxDistance;
}

// Runs after the taps of the frame have taken effect, whether the camera or a menu handled them.
void CameraController::RecordSelection() {
  const GameWorld* world = GameWorld::GetInstance();
  const Ref<Building> selected = world ? world->GetSelectedBuilding() : Ref<Building>();
  if (m_NumTouches == 0) m_TimeSinceSelection += Clock::GetDelta();
  if (selected == m_LastSelectedBuilding) return;
  m_LastSelectedBuilding = selected;
  m_SelectionTouchPos = Vector2(m_TouchData[0].position);
  m_TimeSinceSelection = 0;
}

void CameraController::ProcessTouchDown(const TouchData& touch) {
  if (!touch.touchThisFrame) return;
  m_TimeTouchDownWithoutDrag = 0;
  if (m_TouchDownBuilding) return;
  const bool wasButtonClicked = MenuControllers::IsSecondClick();
  m_IsSecondClick = wasButtonClicked || IsSecondClick(touch);
  if (wasButtonClicked) return;  // the button may have uncovered a building, which must not open
  Building* building = m_IsSecondClick ? m_LastSelectedBuilding.Get() : RayCastPick(Vector2(touch.position));
  if (!building || !building->CanBeSelected()) return;
  m_DragSelectionRatio = 0;
  m_TouchDownBuilding = building;
}

// Holding a building for a second starts dragging it.
void CameraController::ProcessHold(const TouchData& touch) {
  if (m_Dragging) {
    m_DragSelectionRatio = m_TimeTouchDownWithoutDrag = 0;
    return;
  }
  m_TimeTouchDownWithoutDrag += Clock::GetDelta();
  if (!m_TouchDownBuilding) return;
  m_DragSelectionRatio =
      m_TouchDownBuilding->CanBeMoved() ? m_TimeTouchDownWithoutDrag / TOUCH_TIME_TO_ENTER_DRAG_MODE : 0;
  if (m_DragSelectionRatio <= 1) return;

  m_TouchDownBuilding->StartMoveDrag();
  m_DragSelectionRatio = 0;
  // Uses the centre of the snapped cell, so that finger jitter does not move the building to the next cell.
  const Vector3 ground = GameWorld::PutOnTerrain(glm::floor(m_TouchDownBuilding->GetPosition()) + Vector3(.5f));
  const Vector2 onScreen = RTPosToScreenPos(Vector2(m_Camera->WorldToScreen(ground)), *m_Camera);
  m_BuildingDragScreenOffset = Vector3(onScreen - Vector2(touch.position), 0);
}

// Any input outside the selected building deselects it.
void CameraController::MarkSelectionToCancel() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->GetSelectedBuilding() || m_InputBlocked || InputManager::Instance().IsInputConsumed()) return;
  const bool isGesture = m_Dragging || m_Zooming || m_TwoFingerMode || m_PinchRotating;
  const bool isTouchBeside = m_NumTouches == 1 && m_TouchDownBuilding != world->GetSelectedBuilding();
  if (isGesture || (isTouchBeside && !MenuControllers::IsSecondClick())) m_TouchDownShouldCancelSelection = true;
}

void CameraController::ProcessTap() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  const MenuRoot* menus = MenuRoot::Instance();
  if (m_MenusHaveTouch || InputManager::Instance().IsInputConsumed() || Kiv::DebugMenu::Instance().IsOpen() ||
      (menus && menus->IsPopupShown())) {
    m_TouchDownShouldCancelSelection = false;
  } else if (!m_InputBlocked) {
    if (m_TouchDownShouldCancelSelection && !m_TouchDownBuilding) {
      world->CancelCurrentSelection();
      m_TouchDownShouldCancelSelection = false;
    }
    if (m_NumTouches == 0) {
      if (m_Dragging || !m_TouchDownBuilding) {
        if (m_TouchDownShouldCancelSelection) world->CancelCurrentSelection();
      } else if (!world->GetDraggingBuilding() && !m_IsSecondClick) {
        world->OnCameraTapBuilding(m_TouchDownBuilding);
      }
      m_TouchDownBuilding = nullptr;
      m_TouchDownShouldCancelSelection = false;
    }
  }
  if (!world->GetDraggingBuilding()) return;
  if (m_Dragging || m_PinchRotating || m_Zooming) world->CancelCurrentSelection();
  m_TouchDownBuilding = nullptr;
}
