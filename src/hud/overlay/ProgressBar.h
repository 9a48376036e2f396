#pragma once
#include <string>
#include <string_view>

#include "engine/base/Maths.h"
#include "engine/objects/Ref.h"
#include "hud/overlay/FloatingUI.h"

class Building;
class OverlayView;
class SceneBinder;
class SVGImage;
class SVGText;

// The bar over a building that is busy. The overlay positions and fades it, and the building sets its content.
struct ProgressBar : FloatingUI {
  void Bind(const SceneBinder& scene);
  void SetIcon(std::string_view path);  // only when it differs
  // Updates position and fade. Returns true once the bar has faded out and can be reused.
  bool Update(const OverlayView& view, float delta);

  Ref<Building> m_Building;
  SVGImage* m_Icon = nullptr;
  std::string m_CurrentIcon;
  SVGText* m_TimeVal = nullptr;
  SVGEntity* m_BarAnimationScaleNull = nullptr;  // its x scale is the fraction that is done
  Vector3 m_WorldPos{0};
  bool m_Active = false;    // requested in this frame
  float m_ActiveTimer = 0;  // the fade, from 0 to 1
};
