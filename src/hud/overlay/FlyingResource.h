#pragma once
#include "engine/base/Maths.h"
#include "hud/overlay/FloatingUI.h"

class OverlayView;
class SceneBinder;
class SVGImage;

// A resource icon that flies from a point of the world to the store, or an experience icon that flies to the HUD.
struct FlyingResource : FloatingUI {
  enum FlyingResourceType { eWorldVisual, eXPToHUD };

  void Bind(const SceneBinder& scene);
  void Reset(FlyingResourceType type, Vector3 startPos);
  // `previous` is the icon that was started before this one, if any; it leaves first.
  void CountDown(const FlyingResource* previous, float delta);
  bool Fly(const OverlayView& view, Vector3 target, float delta);  // true on arrival

  FlyingResourceType m_FlyingResourceType = eWorldVisual;
  int m_AwardXPOnFinish = 0;
  SVGImage* m_Image = nullptr;

 private:
  Vector3 m_StartPos{0};
  float m_Delay = 0, m_Timer = 0;  // seconds
};
