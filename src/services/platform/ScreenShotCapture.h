#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Maths.h"
#include "engine/objects/Component.h"

class Texture;

// Copies a part of the next rendered frame into a texture.
class ScreenShotCapture : public Component {
 public:
  // Positions are pixels from the lower left. What lies outside the screen or the target is left out. A request without
  // a target stays queued.
  static void QueueCapture(std::shared_ptr<Texture> target, Rect captureRect, int destX, int destY);
  static bool IsCaptureQueued() { return m_CaptureQueued; }

  void OnGui() override;
  void OnDestroy() override;

 private:
  static inline std::shared_ptr<Texture> m_Target;
  static inline Rect m_captureRect;
  static inline int m_destX = 0, m_destY = 0;
  static inline bool m_CaptureQueued = false;
  static inline int64_t m_QueuedAfterFrame = 0;  // the last frame that was rendered before the request
};
