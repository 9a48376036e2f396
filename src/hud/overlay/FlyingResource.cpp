#include "hud/overlay/FlyingResource.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "core/framework/MathUtils.h"
#include "hud/overlay/OverlayView.h"

namespace {

constexpr float kLaunchDelaySeconds = .05f;
constexpr float kResourceFlightSeconds = .8f, kXPFlightSeconds = 2;

}  // namespace

void FlyingResource::Bind(const SceneBinder& scene) { scene.Bind(m_Image, "FlyingResourceIcon"); }

void FlyingResource::Reset(FlyingResourceType type, Vector3 startPos) {
  m_FlyingResourceType = type;
  m_StartPos = startPos;
  m_Delay = kLaunchDelaySeconds;
  m_Timer = 0;
  m_AwardXPOnFinish = 0;
  m_Root->SetVisible(false);
}

void FlyingResource::CountDown(const FlyingResource* previous, float delta) {
  if (!previous)
    m_Delay = 0;
  else if (previous->m_Delay <= 0)
    m_Delay = std::max(0.f, m_Delay - delta);
}

bool FlyingResource::Fly(const OverlayView& view, Vector3 target, float delta) {
  if (m_Delay <= 0) m_Timer += delta;
  const float progress = m_Timer / (m_FlyingResourceType == eXPToHUD ? kXPFlightSeconds : kResourceFlightSeconds);
  if (progress >= 1) return true;

  const float eased = MathUtils::Easing::EaseInOut(progress, MathUtils::EasingType::Cubic);
  m_Root->SetVisible(eased > .01f);
  m_Root->SetOpacity(clamp01(eased / .3f));
  m_Root->SetScale(.7f - std::abs(eased - .5f));  // largest at mid-flight
  view.Place(*m_Root, glm::mix(m_StartPos, target, eased));
  return false;
}
