#pragma once

class SVGEntity;

// An indicator of the world overlay. While it is not in use its root is detached from the scene, so that it costs
// nothing to draw.
struct FloatingUI {
  void Hide();
  void Show();  // on top of its siblings, unless it was shown already

  SVGEntity* m_Root = nullptr;
  SVGEntity* m_Parent = nullptr;  // known from the first Hide on
  bool m_Hidden = false;
};
