#include "services/platform/ScreenShotCapture.h"

#include <utility>
#include <vector>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/textures/Texture.h"

void ScreenShotCapture::QueueCapture(std::shared_ptr<Texture> target, Rect captureRect, int destX, int destY) {
  m_Target = std::move(target);
  m_captureRect = captureRect;
  m_destX = destX;
  m_destY = destY;
  m_CaptureQueued = true;
  m_QueuedAfterFrame = Drawing::GetFrameNumber();
}

// Immediate drawing follows the cameras and the interface, so the frame is complete here.
void ScreenShotCapture::OnGui() {
  if (!m_CaptureQueued || !m_Target || Drawing::GetFrameNumber() == m_QueuedAfterFrame) return;
  const std::vector<Texture::Pixel> screen = Drawing::ReadPixels();
  std::vector<Texture::Pixel>& target = m_Target->Pixels();
  const auto pixelAt = [](auto& pixels, int width, int x, int y) {
    const size_t index = size_t(y) * size_t(width) + size_t(x);
    return x >= 0 && x < width && y >= 0 && index < pixels.size() ? &pixels[index] : nullptr;
  };
  for (int y = 0; y < int(m_captureRect.height); y++) {
    for (int x = 0; x < int(m_captureRect.width); x++) {
      const auto* from = pixelAt(screen, Drawing::GetWidth(), int(m_captureRect.x) + x, int(m_captureRect.y) + y);
      auto* to = pixelAt(target, m_Target->GetWidth(), m_destX + x, m_destY + y);
      if (from && to) *to = *from;
    }
  }
  m_Target->Apply();
  m_Target = nullptr;
  m_CaptureQueued = false;
}

void ScreenShotCapture::OnDestroy() {
  m_Target = nullptr;
  m_CaptureQueued = false;
}
