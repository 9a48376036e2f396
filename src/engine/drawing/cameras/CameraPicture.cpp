#include "engine/drawing/cameras/CameraPicture.h"

#include <algorithm>

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Roster.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/cameras/KeptPicture.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/MaterialInputs.h"

namespace {

constexpr int kShinesThrough = 2500;  // from this queue on, far things are drawn first
constexpr float kStorm = .5f;         // wind in which trees must not wait in a kept picture

bool isInView(const Frustum& frustum, const Mesh& mesh, const Matrix4& place) {
  const float scale =
      std::max({glm::length(Vector3(place[0])), glm::length(Vector3(place[1])), glm::length(Vector3(place[2]))});
  return frustum.Sees(transformPoint(place, (mesh.GetLow() + mesh.GetHigh()) * .5f),
                      distance(mesh.GetLow(), mesh.GetHigh()) * .5f * scale);
}

}  // namespace

CameraPicture::CameraPicture(const Camera& camera, std::span<const Drawing::Pass> passes,
                             std::span<const MeshForOneFrame> meshes, bool hasWorld)
    : m_camera(camera),
      m_toPicture(camera.GetViewProjection()),
      m_eye(camera.GetObject().GetPosition()),
      m_ahead(camera.GetObject().GetForward()) {
  const Frustum frustum(m_toPicture);
  for (const Drawing::Pass& pass : passes)
    if (camera.SeesLayer(pass.layer)) m_items.push_back({.kind = ePass, .queue = pass.queue, .pass = &pass});
  for (MeshRenderer* renderer : Roster<MeshRenderer>::All()) {
    const Mesh* mesh = renderer->m_Mesh.get();
    const Material* material = renderer->GetSharedMaterial().get();
    if (!mesh || !material || mesh->IsEmpty() || !renderer->IsActive()) continue;
    if (!camera.SeesLayer(renderer->GetObject().GetLayer())) continue;
    const Matrix4& place = renderer->GetObject().GetLocalToWorld();
    if (!renderer->m_NeverCull && !isInView(frustum, *mesh, place)) continue;
    renderer->MarkSeen();
    AddMesh(*mesh, *material, place);
  }
  for (const MeshForOneFrame& mesh : meshes)
    if (camera.SeesLayer(mesh.layer) && !mesh.mesh->IsEmpty()) AddMesh(*mesh.mesh, *mesh.material, mesh.place);
  if (hasWorld) {
    WorldLight::Aim(camera, m_toPicture);
    const bool isStormy = WorldLight::GetAtmosphere().wind >= kStorm;
    WorldLight::GetModels().Gather(camera, frustum, isStormy && KeptPicture::Suits(camera));
    AddModels();
  }
  Sort();
}

void CameraPicture::AddMesh(const Mesh& mesh, const Material& material, const Matrix4& place) {
  const Vector3 middle = transformPoint(place, (mesh.GetLow() + mesh.GetHigh()) * .5f);
  m_items.push_back({.kind = eMesh,
                     .queue = material.GetQueue(),
                     .distance = glm::dot(middle - m_eye, m_ahead),
                     .mesh = &mesh,
                     .material = &material,
                     .place = place});
}

void CameraPicture::AddModels() {
  const auto add = [this](Kind kind, const Shader& shader) {
    m_items.push_back({.kind = kind, .queue = shader.GetQueue(), .shader = &shader});
  };
  for (const Shader* shader : WorldLight::GetModels().GetStillShaders()) add(eStillModels, *shader);
  add(eBendingModels, Shaders::Find("World/Water"));  // they share its turn
  add(eWater, Shaders::Find("World/Water"));
  add(eLyingShadows, Shaders::Find("World/LyingShadow"));
  add(eMovingModels, Shaders::Find("World/Moving"));
  add(eGlows, Shaders::Find("World/Glow"));
}

void CameraPicture::Sort() {
  std::stable_sort(m_items.begin(), m_items.end(), [](const Item& a, const Item& b) {
    if (a.queue != b.queue) return a.queue < b.queue;
    return a.queue >= kShinesThrough && a.distance > b.distance;
  });
}

// ---- drawing ----

void CameraPicture::Draw() {
  Graphics& graphics = Graphics::Get();
  graphics.SetTarget(m_camera.m_Target ? m_camera.m_Target->GetCardTarget() : 0,
                     {0, 0, m_camera.GetPixelWidth(), m_camera.GetPixelHeight()});
  for (size_t i = DrawStill(); i < m_items.size(); i++) DrawItem(m_items[i]);
}

void CameraPicture::Wipe() {
  Graphics& graphics = Graphics::Get();
  if (m_camera.m_Clear == Camera::eColour)
    graphics.Clear(Graphics::eWipeColour | Graphics::eWipeDepth | Graphics::eWipeMarks, m_camera.m_Background);
  if (m_camera.m_Clear == Camera::eDepth) graphics.Clear(Graphics::eWipeDepth | Graphics::eWipeMarks);
}

size_t CameraPicture::DrawStill() {
  const auto moving = std::find_if(m_items.begin(), m_items.end(), [](const Item& item) {
    return item.kind != eStillModels && !(item.pass && item.pass->isStill);
  });
  const auto draw = [&] {
    Wipe();
    for (auto item = m_items.begin(); item != moving; ++item) DrawItem(*item);
  };
  if (moving == m_items.begin() || !KeptPicture::Suits(m_camera))
    draw();
  else
    KeptPicture::For(m_camera).Show(m_camera, draw);
  return size_t(moving - m_items.begin());
}

void CameraPicture::DrawItem(const Item& item) {
  switch (item.kind) {
    case ePass:
      item.pass->draw(Graphics::Get(), m_camera);
      return;
    case eMesh: {
      MaterialInputs inputs(*item.material);
      const Matrix4 toPicture = m_toPicture * item.place;
      inputs.Add({"_ToPicture", toPicture});
      inputs.Add({"_Place", item.place});
      inputs.Draw({.shape = item.mesh->GetCardShape(), .count = uint32_t(item.mesh->GetIndices().size())});
      return;
    }
    case eStillModels:
      WorldLight::GetModels().DrawStill(*item.shader, WorldLight::GetAtmosphere().snow > 0);
      return;
    case eBendingModels:
      WorldLight::GetModels().DrawBending(WorldLight::GetAtmosphere().snow > 0);
      return;
    case eWater:
      WorldLight::GetModels().DrawWater();
      return;
    case eLyingShadows:
      WorldLight::GetModels().DrawLyingShadows(WorldLight::GetShade());
      return;
    case eMovingModels:
      WorldLight::GetModels().DrawMoving();
      return;
    case eGlows:
      WorldLight::GetModels().DrawGlows(WorldLight::GetGlowStrength());
      return;
  }
}
