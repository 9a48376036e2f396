/*
 * Adds three things to a plain layer: dimming under popups, holding touches while it has the
 * focus, and scale pops. Process sets the opacity of the root, whereas the pops run in Animate,
 * after the base class, so their scales are the last ones set there.
 */
#include "Kiv/Menus/MenuLayerQXMenu.h"

#include "Kiv/Menus/MenuHost.h"
#include "core/framework/MathUtils.h"

bool MenuLayerQXMenu::Instance() {
  const bool isInstanced = MenuLayer::Instance();
  m_Root = Find("Root");
  return isInstanced;
}

void MenuLayerQXMenu::EnterPage() {
  MenuLayer::EnterPage();
  m_Dimmer.OnEnterPage();
}

void MenuLayerQXMenu::Process() {
  constexpr float kDimmedOpacity = .3f;
  MenuLayer::Process();
  if (m_PopupsModifyOpacity && m_Root) {
    const float opacity = m_Dimmer.Step(g_PollRate);
    // A dimmer value of 0 gives .3 and .5 gives .65, so a partly hidden screen never vanishes.
    m_Root->SetOpacity(m_PartialHideUnderPopups ? MathUtils::QuickLerp(kDimmedOpacity, 1, opacity) : opacity);
  }
  if (HasFocus()) MenuHost::Get().holdTouch();
}

bool MenuLayerQXMenu::Animate() {
  const bool result = MenuLayer::Animate();
  ProcessScalePops();
  return result;
}

// ---- scale pops ----

void MenuLayerQXMenu::QueueScalePopEntry(SVGEntity* entity, Vector2 startScale, Vector2 endScale, float delay,
                                         bool blockQueue, float duration) {
  if (!entity) return;
  const ScalePopItem pop{entity, startScale, endScale, delay, duration, 0, blockQueue};
  // Sets the start scale at once, so the entity does not show at another size during its delay.
  pop.Show(duration > 0 ? 0 : 1);
  if (duration > 0) m_ScalePopItems.push_back(pop);
}

void MenuLayerQXMenu::ClearScalePopEntryQueue() {
  for (const ScalePopItem& pop : m_ScalePopItems) pop.Show(1);
  m_ScalePopItems.clear();
}

void MenuLayerQXMenu::ProcessScalePops() {
  bool isBlocked = ScalePopBlocked();
  for (ScalePopItem& pop : m_ScalePopItems) {
    if (!isBlocked) pop.Advance(g_PollRate);
    pop.Show(pop.m_ElapsedTime / pop.m_TotalTime);
    // Blocked pops are still shown, at the progress they have. A blocker that finishes in this
    // pass holds back the later ones until the next.
    isBlocked = isBlocked || pop.m_BlockQueue;
  }
  std::erase_if(m_ScalePopItems, [](const ScalePopItem& pop) { return pop.m_Done; });
}

void MenuLayerQXMenu::ScalePopItem::Advance(float delta) {
  if (m_DelayLeft > 0) {
    m_DelayLeft -= delta;
    return;
  }
  // The time is capped at the total, so the last scale shown is the end scale.
  m_Done = m_ElapsedTime + delta > m_TotalTime;
  m_ElapsedTime = m_Done ? m_TotalTime : m_ElapsedTime + delta;
}

void MenuLayerQXMenu::ScalePopItem::Show(float progress) const {
  const float eased = MathUtils::Easing::EaseInOut(progress, MathUtils::EasingType::Cubic);
  m_Entity->SetScale(Vector4(MathUtils::QuickLerp2(m_StartScale, m_EndScale, eased), 0));
}
