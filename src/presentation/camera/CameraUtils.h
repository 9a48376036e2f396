#pragma once
#include "engine/base/Plane.h"

class Camera;

// Motions of a camera that looks down on a floor and keeps its height over it. What lies under a finger stays under it.
//
// Screen positions are pixels of the window from the bottom left, whatever size the camera's own picture has. Motion is
// told per frame: momentum is the way of one frame.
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

  // Widens or narrows the view around a screen position and takes the pitch that belongs to it. Returns the zoom ratio,
  // 0 at the smallest and 1 at the widest view.
  static float ZoomPerspectiveCamera(Camera& camera, const Plane& floor, Vector2 screenFocalPoint, float zoomChange,
                                     const ZoomRange& range, float yRot);
  static void ApplyCameraRotation(Camera& camera, const Plane& floor, Vector2 screenFocalPoint, const ZoomRange& range,
                                  float yRot) {
    ZoomPerspectiveCamera(camera, floor, screenFocalPoint, 0, range, yRot);
  }

  // Carries the ground from the last place of a finger to its present one, and keeps a share of it as momentum, which
  // fades at the given rate a second.
  static void DragCamera(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, Vector2 touchPosLastFrame,
                         Vector3& momentum, float momentumReductionRate, float momentumAccumulationRate);
  static void ApplyMomentum(Camera& camera, Vector3& momentum, float momentumReductionRate);

  // Holds the ground in the middle of the screen within a rectangle.
  static void ClampCameraViewByCentre(Camera& camera, const Plane& floor, float minX, float maxX, float minZ,
                                      float maxZ);

  // Slides the view towards the edge that a finger is near: within `boundaryPercent` of the screen, the faster the
  // nearer, up to `speed` screens a second.
  static void ScreenEdgeDrag(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, float boundaryPercent,
                             float speed);

  static void CloneCameraProperties(const Camera& source, Camera& target);
};
