/*
 * Draws the particles of all systems that a camera can see as one textured batch. Prepare
 * registers drawParticles as a pass, which adapts the colours to the light, collects the quads
 * from far to near, uploads them and issues a single draw. The buffers in Canvas are shared by all
 * cameras and refilled for each, so one camera has to be drawn before the next is gathered.
 */
#include "engine/particles/ParticleRenderPass.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/particles/ParticleSimulation.h"
#include "engine/particles/ParticleSystem.h"

namespace {

struct Seen {
  float distance;
  // Not owned, and only used within the gather that stored it.
  const ParticleSimulation* simulation;
};

// Buffers that are reused between frames.
struct Canvas {
  std::vector<Seen> seen;
  std::vector<ParticleVertex> vertices;
  std::vector<uint32_t> indices;  // grows to the largest number of quads that was ever drawn
  GpuResource vertexBuffer, indexBuffer, vertexArray;
};
Canvas& canvas() {
  static Canvas canvas;
  return canvas;
}

// Particle colours are authored for a bright summer day, so they are adjusted to the world's season and weather.
void followLight(const Atmosphere& now) {
  const auto brightness = [](const Atmosphere& light) {
    // The Rec. 709 luminance weights, which sum to 1: green looks brightest and blue darkest.
    constexpr Vector3 kEye(.2126f, .7152f, .0722f);
    return light.exposure * glm::dot(light.sky + light.sun * .5f, kEye);
  };
  ParticleSurroundings& surroundings = ParticleSurroundings::Get();
  surroundings.season = now.season;
  // Compares the light with that of a default Atmosphere, and the power turns the linear ratio
  // into a display value: a quarter of the light gives about .53. Brighter light is capped at 1,
  // so colours are never raised above how they were authored.
  surroundings.skyLight = std::min(1.f, std::pow(brightness(now) / brightness(Atmosphere()), 1 / 2.2f));
}

void gather(const Camera& camera, const ParticleView& view) {
  Canvas& c = canvas();
  c.seen.clear();
  for (const ParticleSystem* system : ComponentRegistry<ParticleSystem>::All()) {
    if (system->GetParticleCount() == 0 || !system->GetObject().IsActive()) continue;
    // Bit n of the mask stands for layer n. The shift binds tighter than the &, so this tests the
    // lowest bit after shifting.
    if (!(camera.m_LayerMask >> system->GetObject().GetLayer() & 1)) continue;
    const ParticleSimulation* simulation = system->GetSimulation();
    // Effects that fill the view get distance 0, which draws them after, and so over, everything
    // in front of the camera.
    c.seen.push_back({simulation->FillsView() ? 0 : view.GetDistance(system->GetObject().GetPosition()), simulation});
  }
  // Far systems come first, so that nearer ones blend over them. Whole systems are sorted by the
  // position of their object, not particle by particle.
  std::sort(c.seen.begin(), c.seen.end(), [](const Seen& a, const Seen& b) { return a.distance > b.distance; });
  c.vertices.clear();
  for (const Seen& seen : c.seen) seen.simulation->AddQuads(view, c.vertices);
}

void fill(Graphics& graphics) {
  Canvas& c = canvas();
  if (!c.vertexArray) {
    static constexpr Graphics::Attribute kAttributes[] = {{0, 3, Graphics::eFloat, offsetof(ParticleVertex, position)},
                                                          {1, 2, Graphics::eFloat, offsetof(ParticleVertex, uv)},
                                                          {2, 4, Graphics::eUnorm8, offsetof(ParticleVertex, colour)},
                                                          {3, 1, Graphics::eUnorm8, offsetof(ParticleVertex, glow)}};
    c.vertexBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
    c.indexBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
    c.vertexArray = {
        Graphics::eVertexArray,
        graphics.MakeVertexArray({c.vertexBuffer.Get(), sizeof(ParticleVertex), kAttributes}, c.indexBuffer.Get(), {})};
    // The new index buffer is empty. Without this, indices left from an earlier buffer could
    // satisfy the size check below and nothing would be uploaded.
    c.indices.clear();
  }
  graphics.FillBuffer(c.vertexBuffer.Get(), std::span<const ParticleVertex>(c.vertices));
  const size_t needed = c.vertices.size() / 4 * 6;
  // The indices depend only on the number of quads, so a list that is long enough serves any
  // smaller batch.
  if (c.indices.size() >= needed) return;
  // Continues at the first vertex of the next quad, so 18 indices, or 3 quads, go on from vertex
  // 12. It grows to twice the need, which makes uploads rare while the particle count rises.
  for (auto first = uint32_t(c.indices.size() / 6 * 4); c.indices.size() < needed * 2; first += 4)
    for (const uint32_t corner : {0, 1, 3, 0, 3, 2}) c.indices.push_back(first + corner);
  graphics.FillBuffer(c.indexBuffer.Get(), std::span<const uint32_t>(c.indices));
}

void drawParticles(Graphics& graphics, const Camera& camera) {
  if (camera.m_Orthographic) return;
  followLight(WorldLight::GetAtmosphere());
  gather(camera, ParticleRenderPass::ViewOf(camera));
  // Checked before fill, so that no buffers are made or uploaded when there is nothing to draw.
  if (canvas().vertices.empty() || !ParticleSprites::GetTexture()) return;
  fill(graphics);
  const Shader& shader = Shaders::Find("World/Particles");
  const Matrix4 viewProjection = camera.GetViewProjection();
  const Graphics::Uniform values[] = {{"_ViewProjection", viewProjection}};
  const Graphics::NamedTexture textures[] = {{"_MainTex", ParticleSprites::GetTexture()->GetGpuId()}};
  countedDraw({.program = shader.GetProgram(),
               .vertexArray = canvas().vertexArray.Get(),
               .count = uint32_t(canvas().vertices.size() / 4 * 6),
               .state = shader.GetState(),
               .values = values,
               .textures = textures});
}

}  // namespace

void ParticleRenderPass::Prepare() {
  static bool isReady = false;
  // A second registration would draw all particles twice, hence the flag.
  if (!isReady) Drawing::AddPass({"particles", Shaders::Find("World/Particles").GetQueue(), 0, drawParticles});
  isReady = true;
}

ParticleView ParticleRenderPass::ViewOf(const Camera& camera) {
  const Quaternion rotation = camera.GetObject().GetRotation();
  ParticleView view;
  view.position = camera.GetObject().GetPosition();
  view.forward = rotate(rotation, kForward);
  view.right = rotate(rotation, kRight);
  view.up = rotate(rotation, kUp);
  // Half sizes of the view at distance 1. A field of view of 60 degrees gives tan 30, about .577;
  // the width follows from the aspect ratio.
  view.halfHeight = std::tan(camera.m_FieldOfView / 2 * kDegrees);
  view.halfWidth = view.halfHeight * float(camera.GetPixelWidth()) / float(camera.GetPixelHeight());
  // The height of one pixel at distance 1. With .577 and 1080 pixels it is about .00107, and it
  // grows in proportion to distance.
  view.pixel = 2 * view.halfHeight / float(camera.GetPixelHeight());

  // Finds the ground at the centre of the screen, iterating from sea level.
  const auto& groundHeight = ParticleSurroundings::Get().groundHeight;
  // The first try meets the starting level and reads the ground height there; the second repeats
  // this from that height, which brings the level closer on uneven ground. If the view direction
  // does not meet the level, the last value stays.
  for (int tries = 0; tries < 2; tries++) {
    Vector3 point;
    if (!intersectsLevel({view.position, view.forward}, view.level, point)) break;
    view.level = groundHeight(point.x, point.z);
  }
  return view;
}
