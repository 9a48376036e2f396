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

// Targets for the kept picture. The first picture of a camera is late anyway, so that everything is drawn here once
// more: a driver without a card makes its programs anew for smooth edges, which would stop the game for a moment later
// on.
void KeptPicture::MakeTargets(int width, int height, const std::function<void()>& draw) {
  if (m_plain && m_plain->GetWidth() == width && m_plain->GetHeight() == height) return;
  m_smooth = RenderTarget::Create(width, height, true, kSmoothSamples);
  m_plain = RenderTarget::Create(width, height);
  Graphics::Get().SetTarget(m_smooth->GetCardTarget(), {0, 0, width, height});
  draw();
}

void KeptPicture::Show(const Camera& camera, const std::function<void()>& draw) {
  const std::string sees = WorldLight::DescribeStill();
  m_standing = sees == m_seen ? m_standing + 1 : 0;
  m_seen = sees;

  Graphics& graphics = Graphics::Get();
  const Graphics::Id target = camera.m_Target->GetCardTarget();
  const int width = camera.GetPixelWidth(), height = camera.GetPixelHeight();
  const Graphics::Area whole{0, 0, width, height};
  MakeTargets(width, height, draw);
  if (m_standing < kKeptAfter) {
    graphics.SetTarget(target, whole);
    return draw();
  }

  constexpr int kAll = Graphics::eWipeColour | Graphics::eWipeDepth;
  if (m_standing == kKeptAfter) {
    graphics.SetTarget(m_plain->GetCardTarget(), whole);
    draw();
  } else if (m_standing == kSmoothAfter) {
    graphics.SetTarget(m_smooth->GetCardTarget(), whole);
    draw();
    graphics.CopyTarget(m_smooth->GetCardTarget(), m_plain->GetCardTarget(), width, height, kAll);
  }
  graphics.CopyTarget(m_plain->GetCardTarget(), target, width, height, kAll);
  graphics.Clear(Graphics::eWipeMarks);
}
