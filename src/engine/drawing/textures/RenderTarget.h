#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Maths.h"
#include "engine/drawing/backends/Graphics.h"

class Texture;

// A picture that cameras draw into and materials read. Several samples a pixel smooth its edges; they are joined before
// anybody reads it.
class RenderTarget {
 public:
  static std::shared_ptr<RenderTarget> Create(int width, int height, bool depth = true, int samples = 1);

  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }
  int GetSamples() const { return m_samples; }
  // As a texture for materials: what the last camera left there.
  std::shared_ptr<Texture> GetTexture() const;

  // For the renderer. What is drawn here goes to the first and is read from the second; both are 0 without a card.
  Graphics::Id GetDrawFramebuffer() const;
  Graphics::Id GetReadFramebuffer() const;
  // Joins the samples of each pixel once a camera is done.
  void Resolve() const;

 private:
  RenderTarget(int width, int height, bool depth, int samples);
  void Make() const;

  int m_width, m_height, m_samples;
  bool m_depth;
  std::shared_ptr<Texture> m_texture;
  mutable GpuResource m_target, m_resolved;  // the second only with several samples
};
