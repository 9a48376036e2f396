#include "engine/drawing/KeptPicture.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/WorldLight.h"

namespace {

constexpr int kKeptAfter = 2, kSmoothAfter = 12;  // pictures in which nothing still has changed
constexpr int kSmoothSamples = 4;
constexpr float kStorm = .5f;  // wind

}  // namespace

bool KeptPicture::Suits(const Camera& camera) {
  return Graphics::Get().IsSoftware() && camera.m_Target && camera.m_Target->GetSamples() == 1 &&
         WorldLight::GetAtmosphere().wind < kStorm;
}

KeptPicture& KeptPicture::For(const Camera& camera) {
  if (!camera.m_kept) camera.m_kept = std::make_shared<KeptPicture>();
  return *camera.m_kept;
}

void KeptPicture::Show(const Camera& camera, const std::function<void()>& draw) {
  const std::string sees = WorldLight::DescribeStill();
  m_standing = sees == m_seen ? m_standing + 1 : 0;
  m_seen = sees;
  WorldLight::HoldClouds(m_standing >= kKeptAfter);
  if (m_standing < kKeptAfter) return draw();

  Graphics& graphics = Graphics::Get();
  const int width = camera.GetPixelWidth(), height = camera.GetPixelHeight();
  if (!m_plain || m_plain->GetWidth() != width || m_plain->GetHeight() != height) {
    m_smooth = RenderTarget::Create(width, height, true, kSmoothSamples);
    m_plain = RenderTarget::Create(width, height);
  }
  constexpr int kAll = Graphics::eWipeColour | Graphics::eWipeDepth;
  const Graphics::Area whole{0, 0, width, height};
  if (m_standing == kKeptAfter) {
    graphics.SetTarget(m_plain->GetCardTarget(), whole);
    draw();
  } else if (m_standing == kSmoothAfter) {
    graphics.SetTarget(m_smooth->GetCardTarget(), whole);
    draw();
    graphics.CopyTarget(m_smooth->GetCardTarget(), m_plain->GetCardTarget(), width, height, kAll);
  }
  graphics.CopyTarget(m_plain->GetCardTarget(), camera.m_Target->GetCardTarget(), width, height, kAll);
  graphics.Clear(Graphics::eWipeMarks);
}
