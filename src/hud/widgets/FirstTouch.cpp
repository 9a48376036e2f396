#include "hud/widgets/FirstTouch.h"

#include "Kiv/Menus/MenuLayer.h"
#include "presentation/camera/CameraController.h"

FirstTouch::FirstTouch(const MenuLayer& layer) : position(layer.GetSVGPos()) {
  CameraController* camera = CameraController::GetInstance();
  if (!camera) return;
  const TouchData& touch = camera->GetTouchData()[0];
  count = camera->GetNumTouches();
  began = touch.touchThisFrame;
  pixel = Vector2(touch.position);
}

bool FirstTouch::IsOn(SVGEntity& entity) const { return entity.HitTest(position); }
