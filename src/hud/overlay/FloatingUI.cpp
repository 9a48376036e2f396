#include "hud/overlay/FloatingUI.h"

#include "Kiv/SVG/scene/SVGEntity.h"

void FloatingUI::Hide() {
  if (m_Hidden) return;
  if (!m_Parent) m_Parent = m_Root->Parent();
  m_Parent->RemoveChild(*m_Root);
  m_Hidden = true;
}

void FloatingUI::Show() {
  if (!m_Hidden) return;
  m_Hidden = false;
  m_Parent->AddChild(*m_Root);
}
