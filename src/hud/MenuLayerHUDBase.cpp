/*
 * Applies the opacity, visibility and touch rules that layers over the island inherit. Each frame,
 * Animate moves the page fade and the fades of single entities, while Process decides about
 * touches and then sets the fade for popups and the letterbox on m_Root. EnterPage and ExitPage
 * only choose the target of the page fade; Animate does the moving. The backgrounds gathered in
 * Instance serve the questions of where panels lie and whether a point is on one.
 */
#include "hud/MenuLayerHUDBase.h"

#include <algorithm>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/Menus/MenuHost.h"
#include "Kiv/Menus/MenuOption.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "core/framework/config/GameConfig.h"
#include "engine/input/Input.h"
#include "quests/QuestManager.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "services/audio/AudioManager.h"

// Moves `value` towards `target` by at most `step` and lands exactly on it: from .9 to 1 with a
// step of .25, the target is clamped to .65 to 1.15 and gives 1. ExitPage and FadeEntities compare
// opacities with ==, so they depend on this exact landing.
static float approach(float value, float target, float step) { return std::clamp(target, value - step, value + step); }

// The background of every panel uses the textures "Frame_Wood" and "Frame_Cloth". Texture pages store names in lower
// case.
static bool isFrame(const SVGEntity& entity) {
  const auto* panel = dynamic_cast<const SVGPanel*>(&entity);
  return panel && panel->GetTextureMapping() && panel->GetTextureMapping()->m_Name.starts_with("frame_");
}

bool MenuLayerHUDBase::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  Bind(m_Root, "Root");
  if (!HasInAnimation()) m_AutoFadeEnabled = true;
  if (const SVGHierarchy* scene = GetHierarchy())
    for (SVGEntity* entity : scene->GetNodes())
      if (isFrame(*entity)) m_Frames.push_back(entity);
  return isInstanced;
}

void MenuLayerHUDBase::EnterPage() {
  MenuLayer::EnterPage();
  m_Dimmer.OnEnterPage();
  // Only the target changes. A layer that is entered again while it fades out goes on from its
  // present opacity, without a jump.
  if (m_AutoFadeEnabled) m_AutoFadeTarget = 1;
}

// Returns false until the fade out has reached 0, so the caller has to ask again in later frames.
// A layer that also belongs to the next page does not fade at all, since it stays on the screen.
bool MenuLayerHUDBase::ExitPage(eMenuAction action) {
  if (!MenuLayer::ExitPage(action)) return false;
  if (!m_AutoFadeEnabled) return true;
  const MenuPage* next = MenuRoot::Instance()->GetNextMenu();
  if (next && next->HasMenuLayer(this)) return true;
  m_AutoFadeTarget = 0;
  return m_AutoFadeRatio == 0;
}

void MenuLayerHUDBase::Process() {
  const bool hasFocus = HasFocus();
  // The focus is taken away only for the base class's Process, so that a covered touch presses no
  // button, and it gets its earlier value back right afterwards.
  if (MenuControllers::GetTouchData(0).touchThisFrame && IsTouchCovered()) SetFocus(false);
  MenuLayer::Process();
  SetFocus(hasFocus);
  if (m_AutoConsumeTouch && HasAMenuOptionGotFocus()) MenuHost::Get().holdTouch();

  // The fade for popups also runs while the letterbox hides the layer. Otherwise the layer would fade in once more when
  // the letterbox has gone.
  if (m_PopupsModifyOpacity) ModifyOpacityForPopups();
  const MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
  // The stronger of the two fades wins and they are not multiplied: a popup opacity of .5 with the
  // letterbox at .3 gives min(.5, .7) = .5.
  m_Root->SetOpacity(std::min(m_PopupOpacity, spotlight ? 1 - spotlight->GetLetterboxInterpRatio() : 1));
}

void MenuLayerHUDBase::ModifyOpacityForPopups() { m_PopupOpacity = m_Dimmer.Step(g_PollRate); }

bool MenuLayerHUDBase::IsTouchOnControl() {
  const Vector2 position = GetSVGPos();
  return IsActive() && std::ranges::any_of(m_MenuOptions, [&](auto& option) { return option->TakesTouchAt(position); });
}

void MenuLayerHUDBase::AddCoveredAreas(Areas& areas) const {
  if (!IsActive()) return;
  for (const auto& option : m_MenuOptions)
    if (option->TakesTouches())
      if (const auto bounds = option->GetBounds()) areas.push_back(*bounds);
}

void MenuLayerHUDBase::AddPanelAreas(Areas& areas) {
  const MenuPage* page = MenuRoot::Instance()->GetCurrentMenu();
  // Unlike AddCoveredAreas, this does not ask whether the layer is active. Each background's own
  // IsShown decides, so a panel that is leaving still counts.
  for (int i = 0; page && i < page->GetNumMenuLayers(); i++)
    if (const auto* layer = dynamic_cast<const MenuLayerHUDBase*>(page->GetMenuLayer(i)))
      for (SVGEntity* frame : layer->m_Frames)
        if (frame->IsShown()) areas.push_back(frame->GetBounds());
}

bool MenuLayerHUDBase::IsOnPanel(Vector2 point) const {
  return std::ranges::any_of(
      m_Frames, [&](SVGEntity* frame) { return frame->IsShown() && PointInBounds(point, frame->GetBounds()); });
}

bool MenuLayerHUDBase::IsMouseGestureStarting() { return Input::GetWheel() != 0 || Input::WasMousePressed(1); }

bool MenuLayerHUDBase::IsTouchCovered() {
  return QuestManager::Instance().IsNonInteractiveMode() || MenuControllers::IsStrayClick();
}

// ---- fades ----

bool MenuLayerHUDBase::Animate() {
  const float step = g_PollRate * GameConfig::HUD_MENU_FADE_SPEED;
  if (m_AutoFadeEnabled) {
    m_AutoFadeRatio = approach(m_AutoFadeRatio, m_AutoFadeTarget, step);
    SetViewOpacity(m_AutoFadeRatio);
  }
  FadeEntities(step);
  return MenuLayer::Animate();
}

void MenuLayerHUDBase::SetEntityVisibilty(SVGEntity* entity, bool visible, bool fade) {
  // An entity has at most one entry, so a change of mind during a fade just turns the fade round.
  // The entry outlives the fade; only a call without `fade` removes it.
  const auto known = std::ranges::find(m_VisibilityFadeTargets, entity, &std::pair<SVGEntity*, bool>::first);
  const bool isFading = known != m_VisibilityFadeTargets.end();
  if (!fade) {
    entity->SetVisible(visible);
    if (isFading) m_VisibilityFadeTargets.erase(known);
  } else if (isFading) {
    known->second = visible;
  } else {
    m_VisibilityFadeTargets.emplace_back(entity, visible);
  }
}

void MenuLayerHUDBase::FadeEntities(float step) {
  for (const auto& [entity, isWanted] : m_VisibilityFadeTargets) {
    const float opacity = entity->GetOpacity();
    // An entity that is leaving sinks to 0 and is made invisible one frame later. After that it no
    // longer counts as leaving, so its goal is 1 and its opacity recovers while it is hidden. When
    // it is wanted again, it is set to 0 before it becomes visible, or it would flash up at full
    // opacity.
    const bool isLeaving = entity->IsVisible() && !isWanted;
    if (isWanted && !entity->IsVisible()) {
      entity->SetOpacity(0);
      entity->SetVisible(true);
    }
    if (isLeaving && opacity == 0) entity->SetVisible(false);
    const float goal = isLeaving ? 0 : 1;
    if (opacity != goal) entity->SetOpacity(approach(opacity, goal, step));
  }
}

// ---- helpers for cards and icons ----

void MenuLayerHUDBase::PlayTouchAudio() {
  AudioManager::Instance().PlaySFX(GameConfig::SFX_TOUCHDOWN);
  AudioManager::Instance().PlayDelayedSX(GameConfig::SFX_TOUCHUP, .055f);
}

float MenuLayerHUDBase::GetScalePop(float ratio) {
  constexpr float kPeak = 1.3f, kPeakAt = .8f;
  // Ratios of 0 or less give 0, while the upper end is not checked here. At a ratio of .9 the last
  // line gets (.9 - .8) / .2 = .5, which is halfway from the peak of 1.3 back to 1.
  if (ratio <= 0) return 0;
  if (ratio <= kPeakAt) return kPeak * MathUtils::Easing::EaseIn(ratio / kPeakAt, MathUtils::EasingType::Quadratic);
  return MathUtils::QuickLerp(kPeak, 1, (ratio - kPeakAt) / (1 - kPeakAt));
}
