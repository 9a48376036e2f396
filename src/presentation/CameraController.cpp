/*
 * Gives access to the registered camera controller, turns screen points into rays and ground
 * points, and shares one poll of the touches among all callers in a frame. OnCreate registers the
 * object, OnStart finds the camera on the same object, and OnLateStep allows the next poll.
 * Zooming, shaking and turning north have empty bodies, so calling them changes nothing.
 */
#include "presentation/CameraController.h"

#include "engine/drawing/Camera.h"
#include "villagers/AICharacter.h"

// A local static is made at the first call, so it is ready however early somebody asks.
static Ref<CameraController>& instance() {
  static Ref<CameraController> s_Instance;
  return s_Instance;
}

CameraController* CameraController::GetInstance() { return instance().Get(); }

void CameraController::Describe(ComponentFields<CameraController>&) {}
void CameraController::OnCreate() { instance() = this; }
void CameraController::OnStart() { m_Camera = GetObject().GetComponent<Camera>(); }
void CameraController::OnStep() {}
void CameraController::OnLateStep() { m_TouchPolledThisFrame = false; }

void CameraController::AddSlaveCamera(Camera*) {}
float CameraController::GetViewBearing() const { return angleDifference(m_ForwardYRot, m_NorthYRot); }
Ray CameraController::ScreenPointToRay(Vector2 screenPos) const {
  // Until OnStart has found a camera, callers get a default ray.
  return m_Camera ? m_Camera->ScreenToRay(screenPos) : Ray();
}
Vector3 CameraController::TouchPlaneRayCast(Vector2 touchPos) const {
  // The origin is the answer whenever meetsLevel writes no point.
  Vector3 point(0);
  meetsLevel(ScreenPointToRay(touchPos), 0, point);
  return point;
}

const CameraController::Touches& CameraController::GetTouchData() {
  if (!m_TouchPolledThisFrame) m_NumTouches = InputUtils::PollTouchData(m_TouchData);
  m_TouchPolledThisFrame = true;
  return m_TouchData;
}
int CameraController::GetNumTouches() {
  // The number is set by the poll, so this makes sure that one has happened in this frame.
  GetTouchData();
  return m_NumTouches;
}
void CameraController::ResetTouchData() { m_TouchData = {}; }
void CameraController::SetOpenMenuArea(float, float, bool) {}
void CameraController::OnLoseFocus() {}
Building* CameraController::RayCastPick(Vector2) { return nullptr; }

void CameraController::SetFocusOnLocation(bool, Vector3, bool) {}
void CameraController::SetFocusOnCharacter(AICharacter* character) { m_FocusOnCharacter = character; }
void CameraController::CameraTrackTransform(SceneObject*) {}
bool CameraController::ScrollTowardsWorldPoint(Vector3, Vector3, bool) { return true; }
void CameraController::ZoomToDefaultRatio(float, float) {}
void CameraController::RotateTowardsNorth(float, float) {}
void CameraController::TriggerCameraShake(float, float, bool) {}
void CameraController::TriggerBlendIntoNormalMode() {}
