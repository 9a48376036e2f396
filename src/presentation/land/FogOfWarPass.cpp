/*
 * Draws the clouds as instances of one dome mesh. The constructor registers a pass whose callback
 * runs Draw, which matches fog patches to the land's locked areas by name, turns their opacity
 * into lift, growth and thickness, and drops domes outside the view. The rest are sorted by depth,
 * uploaded and drawn in a single call. GPU objects are made on the first draw that has something
 * to show.
 */
#include "presentation/land/FogOfWarPass.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/objects/SceneObject.h"
#include "presentation/land/FogOfWar.h"

namespace {

constexpr float kRiseHeight = 5, kGrowth = .3f;  // rise in units and relative growth while a cloud fades out

// The instance attributes in CreateGpuResources read this layout by byte offset, 0 and 16, so a
// change here needs the same change there.
struct Instance {
  Vector4 position;  // base centre, radius
  Vector4 look;      // height, phase, thickness
};

// The triangles of a unit hemisphere.
std::vector<Vector3> makeDome() {
  constexpr int kSides = 9, kRings = 3;
  const auto at = [](int ring, int side) {
    // A side spans 40 degrees, and a ring is turned by half of that against the one below, which
    // staggers the triangles. Rings lie at 0, 30, 60 and 90 degrees of elevation.
    const float up = kPi / 2 * float(ring) / kRings, round = 2 * kPi * (float(side) + float(ring) * .5f) / kSides;
    return Vector3(std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round));
  };
  std::vector<Vector3> vertices;
  for (int ring = 0; ring < kRings; ring++)
    for (int side = 0; side < kSides; side++) {
      // Two rings of 18 triangles and a last one of 9 give 45 triangles, or 135 unshared vertices.
      for (const Vector3 vertex : {at(ring, side), at(ring + 1, side), at(ring, side + 1)}) vertices.push_back(vertex);
      if (ring + 1 == kRings) continue;  // the top is one point
      for (const Vector3 vertex : {at(ring, side + 1), at(ring + 1, side), at(ring + 1, side + 1)})
        vertices.push_back(vertex);
    }
  return vertices;
}

}  // namespace

// The callback holds this pointer, so the pass must be removed before the object goes away.
FogOfWarPass::FogOfWarPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  m_pass = Drawing::AddPass({"World/FogOfWar", Shaders::Find("World/FogOfWar").GetQueue(), 0,
                             [this](Graphics& graphics, const Camera& camera) { Draw(graphics, camera); }});
}

FogOfWarPass::~FogOfWarPass() { Drawing::RemovePass(m_pass); }

void FogOfWarPass::CreateGpuResources(Graphics& graphics) {
  static constexpr Graphics::Attribute kVertexAttributes[] = {{0, 3, Graphics::eFloat, 0}};
  static constexpr Graphics::Attribute kInstanceAttributes[] = {{1, 4, Graphics::eFloat, 0},
                                                                {2, 4, Graphics::eFloat, 16}};
  const std::vector<Vector3> dome = makeDome();
  m_vertexCount = uint32_t(dome.size());
  m_dome = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_instances = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(m_dome.Get(), std::span(dome));
  // The vertex array refers to both buffers, so they are made first. The 0 takes the place of an
  // index buffer, since the dome's vertices are listed triangle by triangle.
  m_vertexArray = {Graphics::eVertexArray,
                   graphics.MakeVertexArray({m_dome.Get(), sizeof(Vector3), kVertexAttributes}, 0,
                                            {m_instances.Get(), sizeof(Instance), kInstanceAttributes})};
}

void FogOfWarPass::Draw(Graphics& graphics, const Camera& camera) {
  const Frustum frustum(camera.GetViewProjection());
  std::vector<Instance> instances;
  for (const FogOfWar* fog : FogOfWar::GetAll()) {
    // At opacity .4 this is .6: the dome is 3 units higher, 1.18 times as wide and .4 times as
    // thick.
    const float lifted = 1 - fog->GetOpacity();
    const auto closed = std::find_if(m_land->lockedAreas.begin(), m_land->lockedAreas.end(),
                                     [&](auto& c) { return c.name == fog->GetObject().GetName(); });
    // Skips patches that have faded out, have no locked area of their name, or are inactive.
    if (lifted >= 1 || closed == m_land->lockedAreas.end() || !fog->IsActive()) continue;
    for (const LandFile::Dome& dome : closed->domes) {
      const Vector3 position = dome.position + Vector3(0, lifted * kRiseHeight, 0);
      const float radius = dome.radius * (1 + lifted * kGrowth);
      // The test uses a sphere around the base centre, so it takes the larger of radius and height
      // to enclose a tall dome as well as a flat one.
      if (frustum.Sees(position, std::max(radius, dome.height)))
        instances.push_back({Vector4(position, radius), {dome.height, dome.phase, dome.thickness * (1 - lifted), 0}});
    }
  }
  if (instances.empty()) return;
  const Vector3 eye = camera.GetObject().GetPosition(), ahead = camera.GetObject().GetForward();
  // Farthest first along the view direction, so that nearer clouds blend over those behind them.
  std::sort(instances.begin(), instances.end(), [&](const Instance& a, const Instance& b) {
    return glm::dot(Vector3(a.position) - eye, ahead) > glm::dot(Vector3(b.position) - eye, ahead);
  });

  if (!m_vertexArray) CreateGpuResources(graphics);
  // Refilled on each draw, because the set, order and size of the visible domes depend on the
  // camera and the fading.
  graphics.FillBuffer(m_instances.Get(), std::span(std::as_const(instances)));
  const Shader& shader = Shaders::Find("World/FogOfWar");
  const Vector2 drift = FogOfWar::GetDrift();
  const Graphics::Uniform values[] = {{"_Drift", drift}};
  countedDraw({.program = shader.GetProgram(),
               .vertexArray = m_vertexArray.Get(),
               .count = m_vertexCount,
               .instances = uint32_t(instances.size()),
               .state = shader.GetState(),
               .values = values});
}
