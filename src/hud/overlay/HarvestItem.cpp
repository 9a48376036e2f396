#include "hud/overlay/HarvestItem.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "hud/MenuLayerHUDBase.h"
#include "hud/overlay/HealthBar.h"
#include "services/audio/AudioManager.h"
#include "world/Store.h"

namespace {

constexpr const char* kCollectSound = "SFX_PositiveSmall";
constexpr float kFadePerSecond = 3, kQuickFadePerSecond = 6;

float widthOf(SVGEntity& entity) {
  const SVGEntity::Bounds bounds = entity.GetBounds();
  return bounds.br.x - bounds.tl.x;
}

}  // namespace

void HarvestItem::Bind(const SceneBinder& scene) {
  scene.Bind(m_Label, "harvestLabel");
  scene.Bind(m_HarvestBG, "harvestBG");
  scene.Bind(m_Number, "harvestNumber");
  scene.Bind(m_Icon, "harvestIcon");
  scene.Bind(m_Button, "Button");
  m_HarvestBG->SetVisible(false);
  m_Bubble.Measure(*m_Root, *m_Button);
}

void HarvestItem::SetIcon(std::string_view path) {
  if (path == m_CurrentIcon) return;
  m_CurrentIcon = path;
  m_Icon->SetTexture(path);
}

void HarvestItem::RefreshBG() {
  const std::string_view text = m_Label->GetDisplayString();
  if (text == m_FittedText) return;
  m_FittedText = text;
  m_Label->Touch();  // a change of language does not reach pooled entities
  RefreshBG(m_Label, m_HarvestBG);
}

void HarvestItem::RefreshBG(SVGText* label, SVGPanel* bg) {
  constexpr float kPadding = 50, kMinWidth = 100;
  bg->SetVisible(!label->GetText().empty());
  if (label->GetText().empty()) return;
  const float panelWidth = widthOf(*bg);
  if (panelWidth <= 0) return;
  // The bounds include the zoom of the parents, so the padding must as well.
  const float zoom = bg->Parent() ? glm::length(Vector2(bg->Parent()->GetWorldMatrix()[0])) : 1;
  const float wanted = std::max(widthOf(*label) + kPadding * zoom, kMinWidth * zoom);
  Vector4 scale = bg->GetScale();
  scale.x = std::max(1.f, scale.x * wanted / panelWidth);
  bg->SetScale(scale);
}

bool HarvestItem::Animate(float delta, float time) {
  m_Icon->SetScale((std::abs(std::sin(time)) * .15f + .85f) * .5f);
  const bool isGone = Fade((m_Active ? kFadePerSecond : -kFadePerSecond) * delta);
  m_Root->SetScale(m_Active || isGone ? 1 : MenuLayerHUDBase::GetScalePop(m_ActiveTimer));
  return isGone;
}

bool HarvestItem::FadeOutQuickly(float delta) {
  m_Active = false;
  m_Root->SetScale(1);
  return Fade(-kQuickFadePerSecond * delta);
}

bool HarvestItem::Fade(float change) {
  m_ActiveTimer = clamp01(m_ActiveTimer + change);
  m_Root->SetOpacity(m_ActiveTimer);
  if (m_Active || m_ActiveTimer > 0) return false;
  m_Building = nullptr;
  m_StorePendingResources = nullptr;
  m_CurrentIcon.clear();
  m_Bubble.Reset();
  return true;
}

bool HarvestItem::HandleTap(Vector2 point) {
  if (!m_Active || !m_Button->HitTest(point)) return false;
  if (m_Building && isRuin(*m_Building)) {
    m_Building->AttemptRepair();
  } else if (m_Building && m_Building->HasHarvestAction()) {
    m_Building->Harvest();
    AudioManager::Instance().PlaySFX(kCollectSound);
  } else if (m_StorePendingResources && Store::GetInstance()) {
    AudioManager::Instance().PlaySFX(kCollectSound);
    Store::GetInstance()->ClaimPendingResources(m_PendingID);
  } else {
    return false;
  }
  return true;
}
