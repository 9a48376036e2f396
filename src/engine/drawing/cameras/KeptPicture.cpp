#include "engine/drawing/cameras/KeptPicture.h"

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/drawing/textures/Texture.h"

namespace {

constexpr int kKeptAfter = 2, kSmoothAfter = 12;  // pictures in which nothing still has changed
constexpr Vector2 kShifts[] = {
    {.2f, .4f}, {-.2f, -.4f}, {.4f, -.2f}, {-.4f, .2f}};  // pixels; no two in a row or column

}  // namespace

bool KeptPicture::Suits(const Camera& camera) {
  return Graphics::Get().IsSoftware() && camera.m_Target && camera.m_Target->GetSamples() == 1;
}

KeptPicture& KeptPicture::For(const Camera& camera) {
  if (!camera.m_kept) camera.m_kept = std::make_shared<KeptPicture>();
  return *camera.m_kept;
}

void KeptPicture::Show(const Camera& camera, const std::function<void()>& draw) {
  const std::string sees = WorldLight::DescribeStill();
  m_standing = sees == m_seen ? m_standing + 1 : 0;
  m_seen = sees;

  Graphics& graphics = Graphics::Get();
  const Graphics::Id target = camera.m_Target->GetCardTarget();
  const int width = camera.GetPixelWidth(), height = camera.GetPixelHeight();
  const Graphics::Area whole{0, 0, width, height};
  if (m_standing < kKeptAfter) return draw();

  if (m_standing == kKeptAfter) {
    if (!m_kept || m_kept->GetWidth() != width || m_kept->GetHeight() != height)
      m_kept = RenderTarget::Create(width, height);
    graphics.SetTarget(m_kept->GetCardTarget(), whole);
    draw();
  } else if (const int shift = m_standing - kSmoothAfter; shift >= 0 && shift < std::ssize(kShifts)) {
    WorldLight::ShiftPicture(kShifts[shift]);
    draw();
    WorldLight::ShiftPicture(Vector2(0));
    MixIn(*camera.m_Target, 1 / float(shift + 2));
  }
  graphics.CopyTarget(m_kept->GetCardTarget(), target, width, height, Graphics::eWipeColour | Graphics::eWipeDepth);
  graphics.Clear(Graphics::eWipeMarks);
}

// The kept depth stays that of the first picture, so that what moves meets the ground where it did before.
void KeptPicture::MixIn(const RenderTarget& picture, float share) {
  Graphics::Get().SetTarget(m_kept->GetCardTarget(), {0, 0, m_kept->GetWidth(), m_kept->GetHeight()});
  const Shader& shader = Shaders::Find("MixIn");
  const Graphics::Value value{"_Share", share};
  const Graphics::NamedTexture texture{"_MainTex", picture.GetTexture()->GetCardId()};
  countedDraw({.program = shader.GetProgram(),
               .count = 3,
               .state = shader.GetState(),
               .values = {&value, 1},
               .textures = {&texture, 1}});
}
