#include "hud/overlay/ProgressBar.h"

#include <algorithm>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/overlay/OverlayView.h"

void ProgressBar::Bind(const SceneBinder& scene) {
  scene.Bind(m_Icon, "Icon");
  scene.Bind(m_TimeVal, "TimeVal");
  scene.Bind(m_BarAnimationScaleNull, "BarAnimationScaleNull");
  MeasureArea(*m_Root);
}

void ProgressBar::SetIcon(std::string_view path) {
  if (path == m_CurrentIcon) return;
  m_CurrentIcon = path;
  m_Icon->SetTexture(path);
}

bool ProgressBar::Update(const OverlayView& view, float delta) {
  constexpr float kFadePerSecond = 3;
  view.PlaceZoomed(*m_Root, m_WorldPos);
  m_ActiveTimer = clamp01(m_ActiveTimer + (m_Active ? kFadePerSecond : -kFadePerSecond) * delta);
  m_Root->SetOpacity(std::max(0.f, m_ActiveTimer * 2 - 1));
  if (m_Active || m_ActiveTimer > 0) return false;
  m_Building = nullptr;
  m_CurrentIcon.clear();
  return true;
}
