#pragma once
#include <memory>

#include "engine/drawing/textures/RenderTarget.h"
#include "engine/objects/SceneObject.h"

class StaticFrameCache;

// Looks along its object's forward axis and renders the layers in its mask to the window or to a render target. Cameras
// render in ascending m_Order.
class Camera : public Component {
 public:
  static void Describe(ComponentFields<Camera>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  // The enabled main camera with the highest order, or null.
  static Camera* GetMain();

  float m_FieldOfView = 60;  // vertical, degrees
  float m_Near = 1, m_Far = 260;
  bool m_Orthographic = false;
  float m_OrthographicSize = 5;  // half the height, units
  int m_LayerMask = -1;          // a bit for each layer
  int m_Order = 0;
  bool m_IsMain = false;
  enum Clear : int { eNothing, eDepth, eColour };  // which buffers are cleared first
  Clear m_Clear = eColour;
  Colour m_Background{0, 0, 0, 1};
  std::shared_ptr<RenderTarget> m_Target;  // null renders to the window

  int GetPixelWidth() const;  // of the target
  int GetPixelHeight() const;
  Matrix4 GetView() const;
  Matrix4 GetProjection() const;
  Matrix4 GetViewProjection() const { return GetProjection() * GetView(); }

  bool SeesLayer(int layer) const { return uint32_t(m_LayerMask) >> layer & 1; }

  // Screen coordinates are target pixels from the bottom left. Points behind the camera map to off-screen positions.
  Vector3 WorldToScreen(Vector3 point) const;    // z: distance along the view
  Vector3 WorldToViewport(Vector3 point) const;  // 0 to 1 across the viewport
  Vector3 ScreenToWorld(Vector3 pixel) const;    // z: distance along the view
  Ray ScreenToRay(Vector2 pixel) const;

  // Copies field of view, clip planes, projection type and pose from another camera.
  void CopyView(const Camera& other);
  // Draws the scene once, now.
  void RenderNow();

 private:
  friend class StaticFrameCache;
  mutable std::shared_ptr<StaticFrameCache> m_cache;
};
