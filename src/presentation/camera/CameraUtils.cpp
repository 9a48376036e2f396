#include "presentation/camera/CameraUtils.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/CameraController.h"

static void translate(Camera& camera, Vector3 way) {
  camera.GetObject().SetPosition(camera.GetObject().GetPosition() + way);
}

Vector3 CameraUtils::GroundBelow(const Camera& camera, const Plane& floor, Vector2 screenPos) {
  return floor.Intersect(CameraController::ScreenPointToRay(screenPos, camera));
}

float CameraUtils::ZoomPerspectiveCamera(Camera& camera, const Plane& floor, Vector2 screenFocalPoint, float zoomChange,
                                         const ZoomRange& range, float yRot) {
  const Vector3 before = GroundBelow(camera, floor, screenFocalPoint);
  camera.m_FieldOfView = std::clamp(camera.m_FieldOfView + zoomChange, range.minFOV, range.maxFOV);
  const float ratio = range.RatioOf(camera.m_FieldOfView);
  camera.GetObject().SetRotation(fromEuler(range.minRot + (range.maxRot - range.minRot) * ratio, yRot, 0));
  translate(camera, floor.Project(before - GroundBelow(camera, floor, screenFocalPoint)));
  return ratio;
}

void CameraUtils::DragCamera(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, Vector2 touchPosLastFrame,
                             Vector3& momentum, float momentumReductionRate, float momentumAccumulationRate) {
  const Vector3 way =
      floor.Project(GroundBelow(camera, floor, touchPosLastFrame) - GroundBelow(camera, floor, touchPosThisFrame));
  momentum += way * momentumAccumulationRate;
  momentum = lerp(momentum, Vector3(0), Clock::GetDelta() * momentumReductionRate);
  translate(camera, way);
}

void CameraUtils::ApplyMomentum(Camera& camera, Vector3& momentum, float momentumReductionRate) {
  constexpr float kSmallest = .0005f;  // under a pixel; snapping to 0 lets the frame be cached
  momentum = lerp(momentum, Vector3(0), Clock::GetDelta() * momentumReductionRate);
  if (glm::length(momentum) < kSmallest) momentum = Vector3(0);
  translate(camera, momentum);
}

void CameraUtils::ClampCameraViewByCentre(Camera& camera, const Plane& floor, float minX, float maxX, float minZ,
                                          float maxZ) {
  const Vector3 middle = GroundBelow(camera, floor, Drawing::GetSize() * .5f);
  translate(camera, {std::clamp(middle.x, minX, maxX) - middle.x, 0, std::clamp(middle.z, minZ, maxZ) - middle.z});
}

void CameraUtils::ScreenEdgeDrag(Camera& camera, const Plane& floor, Vector2 touchPosThisFrame, float boundaryPercent,
                                 float speed) {
  const auto pull = [&](float at) {  // -1 to 1
    if (at < boundaryPercent) return at / boundaryPercent - 1;
    return std::max(at - (1 - boundaryPercent), 0.f) / boundaryPercent;
  };
  const Vector2 size = Drawing::GetSize(), at = touchPosThisFrame / size, towards(pull(at.x), pull(at.y));
  if (towards == Vector2(0)) return;
  const Vector2 middle = size * .5f;
  Vector3 noMomentum(0);
  DragCamera(camera, floor, middle, middle + towards * size * speed * Clock::GetDelta(), noMomentum, 0, 0);
}

void CameraUtils::CloneCameraProperties(const Camera& source, Camera& target) { target.CopyView(source); }
