#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Maths.h"

class Texture;

// A picture that cameras draw into and materials read. Several samples a pixel smooth its edges; they are joined before
// anybody reads it.
class RenderTarget {
 public:
  static std::shared_ptr<RenderTarget> Create(int width, int height, bool depth = true, int samples = 1);
  ~RenderTarget();

  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }
  int GetSamples() const { return m_samples; }
  // As a texture for materials; joins the samples first.
  std::shared_ptr<Texture> GetTexture() const;

 private:
  friend class GlesGraphics;
  RenderTarget(int width, int height, bool depth, int samples);
  int m_width, m_height, m_samples;
  bool m_depth;
  uint32_t m_cardIds[5] = {};
  std::shared_ptr<Texture> m_texture;
};
