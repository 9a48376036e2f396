/*
 * Creates its GPU objects on first use, because a target may be constructed while Graphics isn't
 * drawing. The getters call Make, which does nothing once m_target exists. Drawing goes to
 * m_target; with MSAA, Resolve must then copy it to m_resolved before the texture shows the
 * result.
 */
#include "engine/drawing/textures/RenderTarget.h"

#include <algorithm>

#include "engine/drawing/textures/Texture.h"

RenderTarget::RenderTarget(int width, int height, bool depth, int samples)
    : m_width(std::max(width, 1)),
      m_height(std::max(height, 1)),
      m_samples(std::max(samples, 1)),
      m_depth(depth),
      m_texture(new Texture("target", m_width, m_height)) {}

// The constructor is private, so std::make_shared can't call it.
std::shared_ptr<RenderTarget> RenderTarget::Create(int width, int height, bool depth, int samples) {
  return std::shared_ptr<RenderTarget>(new RenderTarget(width, height, depth, samples));
}

void RenderTarget::Make() const {
  Graphics& graphics = Graphics::Get();
  if (m_target || !graphics.IsDrawing()) return;
  const Graphics::Id colour = graphics.MakeTexture({.width = m_width, .height = m_height});
  // Hands the colour texture to m_texture, so materials sample the very image that the framebuffer
  // writes.
  m_texture->m_gpuTexture = {Graphics::eTexture, colour};
  m_texture->m_isStale = false;
  const Graphics::TargetDesc plain{.width = m_width, .height = m_height, .colour = colour, .hasDepth = m_depth};
  if (m_samples == 1) {
    m_target = {Graphics::eTarget, graphics.MakeTarget(plain)};
    return;
  }
  // The multisampled target has no colour texture attached. The second target wraps that texture
  // and needs no depth, since it just receives the resolved copy.
  m_target = {Graphics::eTarget,
              graphics.MakeTarget({.width = m_width, .height = m_height, .hasDepth = m_depth, .samples = m_samples})};
  m_resolved = {Graphics::eTarget,
                graphics.MakeTarget({.width = m_width, .height = m_height, .colour = colour, .hasDepth = false})};
}

Graphics::Id RenderTarget::GetDrawFramebuffer() const {
  Make();
  return m_target.Get();
}

Graphics::Id RenderTarget::GetReadFramebuffer() const {
  Make();
  return m_resolved ? m_resolved.Get() : m_target.Get();
}

void RenderTarget::Resolve() const {
  // Without MSAA the drawing already went into the texture, and there is nothing to copy.
  if (m_resolved) Graphics::Get().CopyTarget(m_target.Get(), m_resolved.Get(), m_width, m_height);
}

std::shared_ptr<Texture> RenderTarget::GetTexture() const {
  Make();
  return m_texture;
}
