#pragma once
#include <algorithm>

#include "Kiv/Menus/Navigation.h"
#include "core/framework/config/GameConfig.h"

// The opacity of a layer that fades out while a popup shows on its page, and fades back in afterwards. Each fade starts
// from the far end, whatever the opacity was before.
class PopupDimmer {
 public:
  // A layer that is entered without a popup is opaque from its first frame.
  void OnEnterPage() { m_PopupHiddenTime = GameConfig::QX_MENU_FADE_TME; }

  // Returns the opacity for this frame, from 0 to 1.
  float Step(float delta) {
    const bool isCovered = isPopupShown();
    m_PopupShownTime = isCovered ? m_PopupShownTime + delta : 0;
    m_PopupHiddenTime = isCovered ? 0 : m_PopupHiddenTime + delta;
    const float fade = std::min((m_PopupShownTime + m_PopupHiddenTime) / GameConfig::QX_MENU_FADE_TME, 1.f);
    return isCovered ? 1 - fade : fade;
  }

 private:
  float m_PopupShownTime = 0, m_PopupHiddenTime = 0;  // seconds; one of them is always 0
};
