#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Maths.h"
#include "engine/drawing/backends/Graphics.h"

class Texture;

// An off-screen framebuffer that cameras draw into and materials sample. With MSAA it is resolved before it is read.
class RenderTarget {
 public:
  static std::shared_ptr<RenderTarget> Create(int width, int height, bool depth = true, int samples = 1);

  int GetWidth() const { return m_width; }
  int GetHeight() const { return m_height; }
  int GetSamples() const { return m_samples; }
  // The colour attachment, for use in materials.
  std::shared_ptr<Texture> GetTexture() const;

  // For the renderer. The two differ only with MSAA; both are 0 with the null backend.
  Graphics::Id GetDrawFramebuffer() const;
  Graphics::Id GetReadFramebuffer() const;
  // Resolves MSAA after a camera has finished.
  void Resolve() const;

 private:
  RenderTarget(int width, int height, bool depth, int samples);
  void Make() const;

  int m_width, m_height, m_samples;
  bool m_depth;
  std::shared_ptr<Texture> m_texture;
  mutable GpuResource m_target, m_resolved;  // the second exists only with MSAA
};
