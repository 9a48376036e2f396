#include "hud/overlay/OverlayView.h"

#include <cmath>

#include "Kiv/Menus/MenuLayer.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/CameraController.h"

OverlayView::OverlayView(const MenuLayer& layer, const CameraController& controller)
    : m_ViewProjection(controller.GetCamera()->GetViewProjection()),
      m_Centre(layer.ScreenSpaceToSVGSpace({.5f, .5f})),
      m_HalfSize(layer.ScreenSpaceToSVGSpace({1, 1}) - m_Centre),
      m_ZoomRatio(clamp01(controller.GetZoomRatio())) {}

Vector2 OverlayView::ToScene(Vector3 worldPosition) const {
  const Vector4 clip = m_ViewProjection * Vector4(worldPosition, 1);
  const bool isBehindCamera = clip.w <= 1e-4f;
  return m_Centre + m_HalfSize * (isBehindCamera ? Vector2(0, 10) : Vector2(clip.x, -clip.y) / clip.w);
}

bool OverlayView::Sees(Vector3 worldPosition) const {
  constexpr float kMargin = 400;  // scene units; half of the widest indicator
  const Vector2 offset = ToScene(worldPosition) - m_Centre;
  return std::abs(offset.x) < m_HalfSize.x + kMargin && std::abs(offset.y) < m_HalfSize.y + kMargin;
}

bool OverlayView::IsOnScreen(Vector3 worldPosition) const {
  const Vector2 offset = glm::abs(ToScene(worldPosition) - m_Centre);
  return offset.x < m_HalfSize.x && offset.y < m_HalfSize.y;
}

void OverlayView::Place(SVGEntity& entity, Vector3 worldPosition) const {
  entity.SetPosition(Vector4(ToScene(worldPosition), 0, 0));
}

void OverlayView::PlaceZoomed(SVGEntity& entity, Vector3 worldPosition) const {
  Place(entity, worldPosition);
  entity.SetScale(GetZoomScale());
}
