/*
 * Keeps extra cameras in step with the world camera. A SlaveCamera only signs up with the
 * controller, which copies its own properties to it late in the frame. CloudCamera adds a render
 * target of its own that follows the screen's size.
 */
#include "presentation/SlaveCamera.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"
#include "presentation/CameraController.h"
#include "presentation/LODManager.h"

void SlaveCamera::Describe(ComponentFields<SlaveCamera>& fields) {
  fields.Add("m_UseControllersRT", &SlaveCamera::m_UseControllersRT);
}

void SlaveCamera::OnCreate() { m_Camera = GetObject().GetComponent<Camera>(); }

void SlaveCamera::OnStep() {
  CameraController* controller = CameraController::GetInstance();
  if (!controller || !m_Camera) return;
  // Once for each controller, since its list does not check for duplicates; a new controller gets
  // the camera again.
  if (m_Registered != controller) controller->AddSlaveCamera(m_Camera.Get());
  m_Registered = controller;
  // Repeated each step because the controller replaces its target when the quality or size
  // changes.
  if (m_UseControllersRT) m_Camera->m_Target = controller->GetCamera()->m_Target;
}

static Ref<CloudCamera> s_Instance;

CloudCamera* CloudCamera::GetInstance() { return s_Instance.Get(); }

void CloudCamera::OnCreate() {
  SlaveCamera::OnCreate();
  s_Instance = this;
  KeepRenderTarget();
}

void CloudCamera::OnStep() {
  SlaveCamera::OnStep();
  KeepRenderTarget();
}

void CloudCamera::KeepRenderTarget() {
  const float scale = LODManager::Instance().GetCloudShadowRenderTargetScale();
  const int width = int(float(Drawing::GetWidth()) * scale), height = int(float(Drawing::GetHeight()) * scale);
  // A screen of 1920 by 1080 at a scale of 0.25 needs 480 by 270; a new picture is made only when
  // that changes.
  if (m_RT && m_RT->GetWidth() == width && m_RT->GetHeight() == height) return;
  m_RT = RenderTarget::Create(width, height, false);
  if (m_Camera) m_Camera->m_Target = m_RT;
}
