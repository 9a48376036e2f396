/*
 * Keeps a render target at a scaled-down screen size and makes the camera draw into it. The size
 * is checked in every step, so a new resolution or scale takes effect without a restart.
 */
#include "presentation/weather/CloudCamera.h"

#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/LODManager.h"

static Ref<CloudCamera> s_CloudCamera;

CloudCamera* CloudCamera::GetInstance() { return s_CloudCamera.Get(); }

void CloudCamera::OnCreate() {
  SlaveCamera::OnCreate();
  s_CloudCamera = this;
  UpdateRenderTarget();
}

void CloudCamera::OnStep() {
  SlaveCamera::OnStep();
  UpdateRenderTarget();
}

void CloudCamera::UpdateRenderTarget() {
  const float scale = LODManager::Instance().GetCloudShadowRenderTargetScale();
  const int width = int(float(Drawing::GetWidth()) * scale), height = int(float(Drawing::GetHeight()) * scale);
  if (m_RT && m_RT->GetWidth() == width && m_RT->GetHeight() == height) return;
  m_RT = RenderTarget::Create(width, height, false);
  // Without this the camera would go on drawing into the old target while GetRenderTarget returns
  // the new one.
  if (m_Camera) m_Camera->m_Target = m_RT;
}
