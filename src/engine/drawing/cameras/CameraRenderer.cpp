#include "engine/drawing/cameras/CameraRenderer.h"

#include <algorithm>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/cameras/StaticFrameCache.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/MaterialInputs.h"

namespace {

constexpr int kFirstTransparentQueue = 2500;  // from this queue on, items are sorted back to front
constexpr float kStorm = .5f;                 // above this wind, plants sway too much to be cached

bool isInView(const Frustum& frustum, const Mesh& mesh, const Matrix4& transform) {
  const float scale = std::max(
      {glm::length(Vector3(transform[0])), glm::length(Vector3(transform[1])), glm::length(Vector3(transform[2]))});
  return frustum.Sees(transformPoint(transform, (mesh.GetLow() + mesh.GetHigh()) * .5f),
                      distance(mesh.GetLow(), mesh.GetHigh()) * .5f * scale);
}

}  // namespace

CameraRenderer::CameraRenderer(const Camera& camera, std::span<const Drawing::Pass> passes,
                               std::span<const MeshForOneFrame> meshes, bool hasWorld)
    : m_camera(camera),
      m_viewProjection(camera.GetViewProjection()),
      m_eye(camera.GetObject().GetPosition()),
      m_ahead(camera.GetObject().GetForward()) {
  const Frustum frustum(m_viewProjection);
  for (const Drawing::Pass& pass : passes)
    if (camera.SeesLayer(pass.layer)) m_items.push_back({.kind = ePass, .queue = pass.queue, .pass = &pass});
  for (MeshRenderer* renderer : ComponentRegistry<MeshRenderer>::All()) {
    const Mesh* mesh = renderer->m_Mesh.get();
    const Material* material = renderer->GetSharedMaterial().get();
    if (!mesh || !material || mesh->IsEmpty() || !renderer->IsActive()) continue;
    if (!camera.SeesLayer(renderer->GetObject().GetLayer())) continue;
    const Matrix4& transform = renderer->GetObject().GetLocalToWorld();
    if (!renderer->m_NeverCull && !isInView(frustum, *mesh, transform)) continue;
    renderer->MarkSeen();
    AddMesh(*mesh, *material, transform);
  }
  for (const MeshForOneFrame& mesh : meshes)
    if (camera.SeesLayer(mesh.layer) && !mesh.mesh->IsEmpty()) AddMesh(*mesh.mesh, *mesh.material, mesh.transform);
  if (hasWorld) {
    WorldLight::Aim(camera, m_viewProjection);
    const bool isStormy = WorldLight::GetAtmosphere().wind >= kStorm;
    WorldLight::GetModels().Gather(camera, frustum, isStormy && StaticFrameCache::Suits(camera));
    AddModels();
  }
  Sort();
}

void CameraRenderer::AddMesh(const Mesh& mesh, const Material& material, const Matrix4& transform) {
  const Vector3 middle = transformPoint(transform, (mesh.GetLow() + mesh.GetHigh()) * .5f);
  m_items.push_back({.kind = eMesh,
                     .queue = material.GetQueue(),
                     .distance = glm::dot(middle - m_eye, m_ahead),
                     .mesh = &mesh,
                     .material = &material,
                     .transform = transform});
}

void CameraRenderer::AddModels() {
  const auto add = [this](Kind kind, const Shader& shader) {
    m_items.push_back({.kind = kind, .queue = shader.GetQueue(), .shader = &shader});
  };
  for (const Shader* shader : WorldLight::GetModels().GetStaticShaders()) add(eStaticModels, *shader);
  add(eBendingModels, Shaders::Find("World/Water"));  // only for its render queue
  add(eWater, Shaders::Find("World/Water"));
  add(ePlanarShadows, Shaders::Find("World/PlanarShadow"));
  add(eMovingModels, Shaders::Find("World/Moving"));
  add(eGlows, Shaders::Find("World/Glow"));
}

void CameraRenderer::Sort() {
  std::stable_sort(m_items.begin(), m_items.end(), [](const Item& a, const Item& b) {
    if (a.queue != b.queue) return a.queue < b.queue;
    return a.queue >= kFirstTransparentQueue && a.distance > b.distance;
  });
}

// ---- drawing ----

void CameraRenderer::Draw() {
  Graphics& graphics = Graphics::Get();
  graphics.SetTarget(m_camera.m_Target ? m_camera.m_Target->GetDrawFramebuffer() : 0,
                     {0, 0, m_camera.GetPixelWidth(), m_camera.GetPixelHeight()});
  for (size_t i = DrawStatic(); i < m_items.size(); i++) DrawItem(m_items[i]);
}

void CameraRenderer::ClearTarget() {
  Graphics& graphics = Graphics::Get();
  if (m_camera.m_Clear == Camera::eColour)
    graphics.Clear(Graphics::eColourBuffer | Graphics::eDepthBuffer | Graphics::eStencilBuffer, m_camera.m_Background);
  if (m_camera.m_Clear == Camera::eDepth) graphics.Clear(Graphics::eDepthBuffer | Graphics::eStencilBuffer);
}

size_t CameraRenderer::DrawStatic() {
  const auto moving = std::find_if(m_items.begin(), m_items.end(), [](const Item& item) {
    return item.kind != eStaticModels && !(item.pass && item.pass->isStatic);
  });
  const auto draw = [&] {
    ClearTarget();
    for (auto item = m_items.begin(); item != moving; ++item) DrawItem(*item);
  };
  if (moving == m_items.begin() || !StaticFrameCache::Suits(m_camera))
    draw();
  else
    StaticFrameCache::For(m_camera).Show(m_camera, draw);
  return size_t(moving - m_items.begin());
}

void CameraRenderer::DrawItem(const Item& item) {
  switch (item.kind) {
    case ePass:
      item.pass->draw(Graphics::Get(), m_camera);
      return;
    case eMesh: {
      MaterialInputs inputs(*item.material);
      const Matrix4 viewProjection = m_viewProjection * item.transform;
      inputs.Add({"_ViewProjection", viewProjection});
      inputs.Add({"_Model", item.transform});
      inputs.Draw({.vertexArray = item.mesh->GetVertexArray(), .count = uint32_t(item.mesh->GetIndices().size())});
      return;
    }
    case eStaticModels:
      WorldLight::GetModels().DrawStatic(*item.shader, WorldLight::GetAtmosphere().snow > 0);
      return;
    case eBendingModels:
      WorldLight::GetModels().DrawBending(WorldLight::GetAtmosphere().snow > 0);
      return;
    case eWater:
      WorldLight::GetModels().DrawWater();
      return;
    case ePlanarShadows:
      WorldLight::GetModels().DrawPlanarShadows(WorldLight::GetShade());
      return;
    case eMovingModels:
      WorldLight::GetModels().DrawMoving();
      return;
    case eGlows:
      WorldLight::GetModels().DrawGlows(WorldLight::GetGlowStrength());
      return;
  }
}
