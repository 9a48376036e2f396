#pragma once
#include "engine/base/Plane.h"

class Camera;

// Pan, zoom and rotation for a camera at a fixed height above a floor plane. The ground point under a finger stays
// under it.
//
// Screen positions are window pixels from the bottom left, whatever the size of the camera's render target. Momentum is
// a displacement per frame.
class CameraUtils {
 public:
  // The closer the camera, the flatter it looks: pitch follows from the field of view. Degrees.
  struct ZoomRange {
    float minFOV, maxFOV;
    float minRot, maxRot;  // pitch at either end

    float RatioOf(float fieldOfView) const { return (fieldOfView - minFOV) / (maxFOV - minFOV); }
  };

  // The point of the ground below a screen position. Rays that look up meet it behind the camera.
  static Vector3 GroundBelow(const Camera& camera, const Plane& floor, Vector2 screenPos);

  // Zooms around a screen position and sets the matching pitch. Returns the zoom ratio, from 0 at the narrowest to 1 at
  // the widest field of view.
  static float ZoomPerspectiveCamera(Camera& camera, const Plane& floor, Vector2 screenFocalPoint, float zoomChange,
                                     const ZoomRange& range, float yRot);
  static void ApplyCameraRotation(Camera& camera, const Plane& floor, Vector2 screenFocalPoint, const ZoomRange& range,
                                  float yRot) {
    ZoomPerspectiveCamera(camera, floor, screenFocalPoint, 0, range, yRot);
  }

  // Pans the ground from the finger's last position to its current one, and accumulates part of the motion as momentum,
  // which decays at the given rate per second.
  static void DragCamera(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, Vector2 touchPosLastFrame,
                         Vector3& momentum, float momentumReductionRate, float momentumAccumulationRate);
  static void ApplyMomentum(Camera& camera, Vector3& momentum, float momentumReductionRate);

  // Clamps the ground point at the screen's centre to a rectangle.
  static void ClampCameraViewByCentre(Camera& camera, const Plane& floor, float minX, float maxX, float minZ,
                                      float maxZ);

  // Scrolls when a finger is within `boundaryPercent` of a screen edge: the nearer the faster, up to `speed` screens
  // per second.
  static void ScreenEdgeDrag(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, float boundaryPercent,
                             float speed);

  static void CloneCameraProperties(const Camera& source, Camera& target);
};
