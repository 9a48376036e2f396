#include "presentation/land/ClosedLandPass.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/objects/SceneObject.h"
#include "presentation/land/FogOfWar.h"

namespace {

constexpr float kRises = 5, kWidens = .3f;  // units, and share of its radius, until a bank is gone

struct Copy {
  Vector4 place;  // middle of its foot, radius
  Vector4 look;   // height, phase, thickness
};

// Upper half of a ball of radius 1.
std::vector<Vector3> makeDome() {
  constexpr int kSides = 9, kRings = 3;
  const auto at = [](int ring, int side) {
    const float up = kPi / 2 * float(ring) / kRings, round = 2 * kPi * (float(side) + float(ring) * .5f) / kSides;
    return Vector3(std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round));
  };
  std::vector<Vector3> corners;
  for (int ring = 0; ring < kRings; ring++)
    for (int side = 0; side < kSides; side++) {
      for (const Vector3 corner : {at(ring, side), at(ring + 1, side), at(ring, side + 1)}) corners.push_back(corner);
      if (ring + 1 == kRings) continue;  // the top is one point
      for (const Vector3 corner : {at(ring, side + 1), at(ring + 1, side), at(ring + 1, side + 1)})
        corners.push_back(corner);
    }
  return corners;
}

}  // namespace

ClosedLandPass::ClosedLandPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  m_pass = Drawing::AddPass({"World/ClosedLand", Shaders::Find("World/ClosedLand").GetQueue(), 0,
                             [this](Graphics& graphics, const Camera& camera) { Draw(graphics, camera); }});
}

ClosedLandPass::~ClosedLandPass() { Drawing::RemovePass(m_pass); }

void ClosedLandPass::MakeCardThings(Graphics& graphics) {
  static constexpr Graphics::Attribute kCorner[] = {{0, 3, Graphics::eFloat, 0}};
  static constexpr Graphics::Attribute kCopy[] = {{1, 4, Graphics::eFloat, 0}, {2, 4, Graphics::eFloat, 16}};
  const std::vector<Vector3> dome = makeDome();
  m_corners = uint32_t(dome.size());
  m_dome = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_copies = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(m_dome.Get(), std::span(dome));
  m_shape = {Graphics::eShape,
             graphics.MakeShape({m_dome.Get(), sizeof(Vector3), kCorner}, 0, {m_copies.Get(), sizeof(Copy), kCopy})};
}

void ClosedLandPass::Draw(Graphics& graphics, const Camera& camera) {
  const Frustum frustum(camera.GetViewProjection());
  std::vector<Copy> copies;
  for (const FogOfWar* fog : FogOfWar::GetAll()) {
    const float lifted = 1 - fog->GetOpacity();
    const auto closed = std::find_if(m_land->closed.begin(), m_land->closed.end(),
                                     [&](auto& c) { return c.name == fog->GetObject().GetName(); });
    if (lifted >= 1 || closed == m_land->closed.end() || !fog->IsActive()) continue;
    for (const LandFile::Dome& dome : closed->domes) {
      const Vector3 place = dome.place + Vector3(0, lifted * kRises, 0);
      const float radius = dome.radius * (1 + lifted * kWidens);
      if (frustum.Sees(place, std::max(radius, dome.height)))
        copies.push_back({Vector4(place, radius), {dome.height, dome.phase, dome.thickness * (1 - lifted), 0}});
    }
  }
  if (copies.empty()) return;
  const Vector3 eye = camera.GetObject().GetPosition(), ahead = camera.GetObject().GetForward();
  std::sort(copies.begin(), copies.end(), [&](const Copy& a, const Copy& b) {
    return glm::dot(Vector3(a.place) - eye, ahead) > glm::dot(Vector3(b.place) - eye, ahead);
  });

  if (!m_shape) MakeCardThings(graphics);
  graphics.FillBuffer(m_copies.Get(), std::span(std::as_const(copies)));
  const Shader& shader = Shaders::Find("World/ClosedLand");
  const Vector2 drift = FogOfWar::GetDrift();
  const Graphics::Value values[] = {{"_Drift", drift}};
  countedDraw({.program = shader.GetProgram(),
               .shape = m_shape.Get(),
               .count = m_corners,
               .copies = uint32_t(copies.size()),
               .state = shader.GetState(),
               .values = values});
}
