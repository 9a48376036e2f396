/*
 * Registers its camera with the current CameraController and, if asked, draws into the same target
 * as the controller's camera.
 */
#include "presentation/camera/SlaveCamera.h"

#include "engine/drawing/cameras/Camera.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/CameraController.h"

void SlaveCamera::Describe(ComponentFields<SlaveCamera>& fields) {
  fields.Add("m_UseControllersRT", &SlaveCamera::m_UseControllersRT);
}

void SlaveCamera::OnCreate() { m_Camera = GetObject().GetComponent<Camera>(); }

void SlaveCamera::OnStep() {
  CameraController* controller = CameraController::GetInstance();
  if (!controller || !m_Camera) return;
  // Registers once per controller, and again when a new instance has replaced the old one.
  if (m_Registered != controller) controller->AddSlaveCamera(m_Camera.Get());
  m_Registered = controller;
  // Copied in every step, because the controller's camera can change its target.
  if (m_UseControllersRT) m_Camera->m_Target = controller->GetCamera()->m_Target;
}
