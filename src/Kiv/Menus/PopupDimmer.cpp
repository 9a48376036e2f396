/*
 * Derives an opacity from the time since a popup came or went.
 */
#include "Kiv/Menus/PopupDimmer.h"

#include <algorithm>

#include "Kiv/Menus/Navigation.h"
#include "core/framework/config/GameConfig.h"

void PopupDimmer::OnEnterPage() { m_PopupHiddenTime = GameConfig::QX_MENU_FADE_TME; }

float PopupDimmer::Step(float delta) {
  const bool isCovered = isPopupShown();
  m_PopupShownTime = isCovered ? m_PopupShownTime + delta : 0;
  m_PopupHiddenTime = isCovered ? 0 : m_PopupHiddenTime + delta;
  // One time is 0, so the sum is the other; a quarter of the fade under a popup gives 0.75.
  const float fade = std::min((m_PopupShownTime + m_PopupHiddenTime) / GameConfig::QX_MENU_FADE_TME, 1.f);
  return isCovered ? 1 - fade : fade;
}
