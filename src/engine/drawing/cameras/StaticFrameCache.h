#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/drawing/textures/RenderTarget.h"

class Camera;

// While a camera stands, its still things are drawn once and then only copied: a machine without a card copies a
// picture faster than it shades one. When the camera has stood for a moment, a few more pictures, each shifted by a
// part of a pixel, are mixed in, which smoothes its edges. What moves is drawn on top every time.
class StaticFrameCache {
 public:
  // Not for windows, joined samples or a card.
  static bool Suits(const Camera& camera);
  static StaticFrameCache& For(const Camera& camera);

  // Leaves colour and depth of the still things in the camera's target.
  void Show(const Camera& camera, const std::function<void()>& draw);

 private:
  void MixIn(const RenderTarget& frame, float weight);

  std::string m_key;  // everything that the picture depends on
  int m_unchangedFrames = 0;  // pictures since that last changed
  std::shared_ptr<RenderTarget> m_cache;
};
