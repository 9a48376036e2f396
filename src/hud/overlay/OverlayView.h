#pragma once
#include "Kiv/SVG/scene/SVGEntity.h"
#include "engine/base/Maths.h"

class CameraController;
class MenuLayer;

// Maps world positions into a layer's scene as MenuLayer::WorldSpaceToSVGSpace does, but computes the camera's matrices
// only once. It is valid until the camera moves.
class OverlayView {
 public:
  OverlayView(const MenuLayer& layer, const CameraController& controller);

  Vector2 ToScene(Vector3 worldPosition) const;
  // True when an indicator anchored there would be on the screen or close to it.
  bool Sees(Vector3 worldPosition) const;
  bool IsOnScreen(Vector3 worldPosition) const;
  SVGEntity::Bounds GetScreen() const { return {m_Centre - m_HalfSize, m_Centre + m_HalfSize}; }
  void Place(SVGEntity& entity, Vector3 worldPosition) const;
  void PlaceZoomed(SVGEntity& entity, Vector3 worldPosition) const;  // also applies the zoom scale

  float GetZoomRatio() const { return m_ZoomRatio; }  // 0 is zoomed in, 1 is zoomed out
  float GetZoomScale() const { return 1 - .55f * m_ZoomRatio; }

 private:
  Matrix4 m_ViewProjection;
  Vector2 m_Centre, m_HalfSize;  // of the screen, in scene units
  float m_ZoomRatio;
};
