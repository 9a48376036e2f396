#pragma once
#include <memory>

#include "engine/drawing/textures/RenderTarget.h"
#include "engine/objects/ComponentTypes.h"

class StaticFrameCache;

// An eye in the scene: it looks along its object's forward direction and draws the layers of its mask, into the window
// or into a target. Cameras draw in the order of m_Order.
class Camera : public Component {
 public:
  static void Describe(ComponentFields<Camera>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  // The camera that is asked when nobody names one: the enabled one of the highest order that is marked main, or null.
  static Camera* GetMain();

  float m_FieldOfView = 60;  // vertical, degrees
  float m_Near = 1, m_Far = 260;
  bool m_Orthographic = false;
  float m_OrthographicSize = 5;  // half the height, units
  int m_LayerMask = -1;          // a bit for each layer
  int m_Order = 0;
  bool m_IsMain = false;
  enum Clear : int { eNothing, eDepth, eColour };  // what is wiped before drawing
  Clear m_Clear = eColour;
  Colour m_Background{0, 0, 0, 1};
  std::shared_ptr<RenderTarget> m_Target;  // none: the window

  int GetPixelWidth() const;  // of the target
  int GetPixelHeight() const;
  Matrix4 GetView() const;
  Matrix4 GetProjection() const;
  Matrix4 GetViewProjection() const { return GetProjection() * GetView(); }

  bool SeesLayer(int layer) const { return uint32_t(m_LayerMask) >> layer & 1; }

  // Pixels of the target from the bottom left. Points behind the camera come out outside of the picture.
  Vector3 WorldToScreen(Vector3 point) const;    // z: distance along the view
  Vector3 WorldToViewport(Vector3 point) const;  // 0 to 1 over the picture
  Vector3 ScreenToWorld(Vector3 pixel) const;    // z: distance along the view
  Ray ScreenToRay(Vector2 pixel) const;

  // Field of view, range, projection and place as another camera has them.
  void CopyView(const Camera& other);
  // Draws the scene once, now.
  void RenderNow();

 private:
  friend class StaticFrameCache;
  mutable std::shared_ptr<StaticFrameCache> m_cache;
};
