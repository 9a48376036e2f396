/*
 * Copies the touch state once when constructed, so widgets given the same object judge the same
 * moment.
 */
#include "hud/widgets/FirstTouch.h"

#include <algorithm>

#include "Kiv/Menus/MenuLayer.h"
#include "presentation/camera/CameraController.h"

FirstTouch::FirstTouch(const MenuLayer& layer) : position(layer.GetSVGPos()) {
  CameraController* camera = CameraController::GetInstance();
  // Without a camera the defaults remain: no fingers, nothing begun and nothing lifted.
  if (!camera) return;
  const auto& touches = camera->GetTouchData();
  const TouchData& touch = touches[0];
  count = camera->GetNumTouches();
  began = touch.touchThisFrame;
  hasLifted = std::ranges::any_of(touches, &TouchData::releaseThisFrame);
  pixel = Vector2(touch.position);
}

bool FirstTouch::IsOn(SVGEntity& entity) const { return entity.HitTest(position); }
