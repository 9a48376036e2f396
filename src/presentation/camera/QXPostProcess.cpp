/*
 * Draws the world's render target over the window in a pass on this object's layer. The pass is
 * added on creation and removed on destruction, because its callback holds a pointer to this
 * component.
 */
#include "presentation/camera/QXPostProcess.h"

#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/textures/Texture.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/LODManager.h"
#include "presentation/weather/CloudCamera.h"

void QXPostProcess::OnCreate() {
  m_Camera = GetObject().GetComponent<Camera>();
  m_Mat = Material::Create("QXPost/QXStandardPost");
  m_pass = Drawing::AddPass({.name = "Composite",
                             .layer = GetObject().GetLayer(),
                             .draw = [this](Graphics&, const Camera& camera) { Compose(camera); }});
}

void QXPostProcess::OnDestroy() { Drawing::RemovePass(m_pass); }

void QXPostProcess::Compose(const Camera& camera) const {
  const CameraController* controller = CameraController::GetInstance();
  // The pass can be called with other cameras, so it draws for its own one only.
  if (!controller || m_Camera != &camera || !LODManager::Instance().GetPostEnabled()) return;
  // After post-processing is switched off, the world draws straight to the window until its target is recreated.
  const std::shared_ptr<RenderTarget>& world = controller->GetRenderTarget();
  if (!world || controller->GetCamera()->m_Target != world) return;

  // A world target 540 pixels high under a camera of 1080 takes the enlarging shader; equal
  // heights take the standard one.
  const bool isSmaller = world->GetHeight() < camera.GetPixelHeight();
  m_Mat->m_Shader = isSmaller ? "QXPost/QXEnlargingPost" : "QXPost/QXStandardPost";
  const CloudCamera* clouds = CloudCamera::GetInstance();
  m_Mat->m_Textures["_ShadowTex"] = clouds ? clouds->GetRenderTarget()->GetTexture() : nullptr;
  Drawing::FullScreen(world, camera.m_Target, *m_Mat);
}
