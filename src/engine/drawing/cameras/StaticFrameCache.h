#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/drawing/textures/RenderTarget.h"

class Camera;

// Caches the colour and depth of static geometry while the camera is at rest, because a software rasteriser blits much
// faster than it shades. After a moment at rest, a few frames with sub-pixel jitter are accumulated into the cache to
// anti-alias it. Dynamic geometry is drawn on top every frame.
class StaticFrameCache {
 public:
  // True only with a software rasteriser, for a camera that draws to a render target without MSAA.
  static bool Suits(const Camera& camera);
  static StaticFrameCache& For(const Camera& camera);

  // Fills the camera's target with the static geometry, from the cache or by calling `draw`.
  void Show(const Camera& camera, const std::function<void()>& draw);

 private:
  void MixIn(const RenderTarget& frame, float weight);

  std::string m_key;          // all inputs that the cached frame depends on
  int m_unchangedFrames = 0;  // since the key last changed
  std::shared_ptr<RenderTarget> m_cache;
};
