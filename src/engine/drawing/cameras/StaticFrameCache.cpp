#include "engine/drawing/cameras/StaticFrameCache.h"

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/textures/Texture.h"

namespace {

constexpr int kCacheAfter = 2, kSmoothAfter = 12;                                    // frames without a static change
constexpr Vector2 kJitter[] = {{.2f, .4f}, {-.2f, -.4f}, {.4f, -.2f}, {-.4f, .2f}};  // pixels, on a rotated grid

}  // namespace

bool StaticFrameCache::Suits(const Camera& camera) {
  return Graphics::Get().IsSoftware() && camera.m_Target && camera.m_Target->GetSamples() == 1;
}

StaticFrameCache& StaticFrameCache::For(const Camera& camera) {
  if (!camera.m_cache) camera.m_cache = std::make_shared<StaticFrameCache>();
  return *camera.m_cache;
}

void StaticFrameCache::Show(const Camera& camera, const std::function<void()>& draw) {
  const std::string sees = WorldLight::GetStaticCacheKey();
  m_unchangedFrames = sees == m_key ? m_unchangedFrames + 1 : 0;
  m_key = sees;

  Graphics& graphics = Graphics::Get();
  const Graphics::Id target = camera.m_Target->GetDrawFramebuffer();
  const int width = camera.GetPixelWidth(), height = camera.GetPixelHeight();
  const Graphics::Area whole{0, 0, width, height};
  if (m_unchangedFrames < kCacheAfter) return draw();

  if (m_unchangedFrames == kCacheAfter) {
    if (!m_cache || m_cache->GetWidth() != width || m_cache->GetHeight() != height)
      m_cache = RenderTarget::Create(width, height);
    graphics.SetTarget(m_cache->GetDrawFramebuffer(), whole);
    draw();
  } else if (const int shift = m_unchangedFrames - kSmoothAfter; shift >= 0 && shift < std::ssize(kJitter)) {
    WorldLight::JitterProjection(kJitter[shift]);
    draw();
    WorldLight::JitterProjection(Vector2(0));
    MixIn(*camera.m_Target, 1 / float(shift + 2));
  }
  // The cached stencil is clear. Drivers copy depth and stencil much faster together than depth alone.
  graphics.CopyTarget(m_cache->GetDrawFramebuffer(), target, width, height,
                      Graphics::eColourBuffer | Graphics::eDepthBuffer | Graphics::eStencilBuffer);
}

// Blends colour only. The cached depth stays unjittered, so that dynamic geometry meets the ground at the same pixels.
void StaticFrameCache::MixIn(const RenderTarget& frame, float weight) {
  Graphics::Get().SetTarget(m_cache->GetDrawFramebuffer(), {0, 0, m_cache->GetWidth(), m_cache->GetHeight()});
  const Shader& shader = Shaders::Find("MixIn");
  const Graphics::Uniform value{"_Opacity", weight};
  const Graphics::NamedTexture texture{"_MainTex", frame.GetTexture()->GetGpuId()};
  countedDraw({.program = shader.GetProgram(),
               .count = 3,
               .state = shader.GetState(),
               .values = {&value, 1},
               .textures = {&texture, 1}});
}
