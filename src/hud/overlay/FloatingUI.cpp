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

void FloatingUI::MeasureArea(SVGEntity& part) {
  const SVGEntity::Bounds bounds = part.GetBounds();
  const Vector2 root(m_Root->GetWorldPosition());
  const float scale = m_Root->GetScale().x;
  m_Area = {(bounds.tl - root) / scale, (bounds.br - root) / scale};
}

SVGEntity::Bounds FloatingUI::GetArea() const {
  const Vector2 root(m_Root->GetPosition());
  const float scale = m_Root->GetScale().x;
  return {root + m_Area.tl * scale, root + m_Area.br * scale};
}
