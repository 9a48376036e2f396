/*
 * Places and colours a flat marker and keeps its renderer off until SetVisible turns it on;
 * without a renderer the marker still moves, but its colour is not kept.
 */
#include "world/PlotMarker.h"

#include "engine/drawing/Renderer.h"

void PlotMarker::OnCreate() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  if (m_Renderer) m_Renderer->SetEnabled(false);
}

void PlotMarker::SetVisible(bool visible) {
  if (m_Renderer) m_Renderer->SetEnabled(visible);
  GetObject().SetActive(visible);
}

void PlotMarker::SetState(Vector3 position, Vector2 gridSize, Colour colour) {
  GetObject().SetPosition(position + m_Offset);
  // The grid's y runs along the world's z. For 3 by 2 cells the scale and the tiling are both 3 by
  // 2.
  GetObject().SetLocalScale({gridSize.x, 0.001f, gridSize.y});
  Material* material = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  if (!material) return;
  material->m_TextureTiling = gridSize;
  material->m_Colour = colour;
}

Colour PlotMarker::GetColor() const {
  const Material* material = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  return material ? material->m_Colour : Colour();
}

Vector3 PlotMarker::GetPosition() const { return GetObject().GetPosition(); }
