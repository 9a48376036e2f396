/*
 * Renders depth from the sun's direction into a square texture, as a whole or in part. Aim fixes
 * the projection for a ground area and must come before Draw. Draw finds the texels that a part of
 * that area covers, clears only those and redraws the casters that can affect them. Both build
 * their boxes in the sun's space from the same fixed height range.
 */
#include "engine/drawing/lighting/ShadowMap.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Drawing.h"

namespace {

constexpr float kLowest = -1, kHighest = 12;  // height range of the terrain and its models, units
constexpr float kAbove = 14;                  // extra depth towards the sun, for casters outside the area

struct Box {
  Vector3 low{1e9f}, high{-1e9f};
};

// The bounding box of a ground area in another coordinate space.
Box boxIn(const Matrix4& space, const GroundArea& area) {
  Box box;
  // The three bits of `corner` choose between low and high on each axis: 5 is high x, lowest
  // height, high z. The area's y is the world's z.
  for (int corner = 0; corner < 8; corner++) {
    const Vector3 position(corner & 1 ? area.high.x : area.low.x, corner & 2 ? kHighest : kLowest,
                           corner & 4 ? area.high.y : area.low.y);
    const Vector3 seen = transformPoint(space, position);
    box.low = glm::min(box.low, seen);
    box.high = glm::max(box.high, seen);
  }
  return box;
}

// The light's view is the same for every area, so that the shadows of adjacent areas line up.
Matrix4 lookFromSun(Vector3 towardsSun) { return inverted(placement(towardsSun * 90.f, lookRotation(-towardsSun))); }

Matrix4 viewOf(Vector3 towardsSun, const GroundArea& area) {
  const Matrix4 look = lookFromSun(towardsSun);
  const Box box = boxIn(look, area);
  return orthographic({box.low.x, box.low.y, box.low.z - kAbove}, {box.high.x, box.high.y, box.high.z + 2}) * look;
}

}  // namespace

ShadowMap::ShadowMap(int side) : m_side(side), m_texels(side) {
  Graphics& graphics = Graphics::Get();
  m_texture = {Graphics::eTexture, graphics.MakeTexture({.width = side, .height = side, .texels = Graphics::eDepth})};
  m_target = {Graphics::eTarget,
              graphics.MakeTarget({.width = side, .height = side, .depth = m_texture.Get(), .hasColour = false})};
}

void ShadowMap::Aim(Vector3 towardsSun, const GroundArea& area, int texels) {
  m_towardsSun = towardsSun;
  // A request larger than the texture is cut to its side.
  m_texels = std::min(texels, m_side);
  m_view = viewOf(towardsSun, area);
  const Box box = boxIn(lookFromSun(towardsSun), area);
  m_width = box.high.x - box.low.x;
}

void ShadowMap::Draw(ModelRenderPass& models, const GroundArea& part) {
  const Box seen = boxIn(m_view, part);
  const auto texel = [&](float position) {
    // Maps clip space to texels: with 2048 in use, 0 becomes 1024. Clamping keeps parts that reach
    // beyond the area inside the texture.
    return std::clamp(int((position * .5f + .5f) * float(m_texels)), 0, m_texels);
  };
  const int left = texel(seen.low.x), low = texel(seen.low.y);
  // Rounding down at the low edge and adding 1 at the high edge includes texels that are only
  // partly covered.
  const Graphics::Area scissor{left, low, std::min(texel(seen.high.x) + 1, m_texels) - left,
                               std::min(texel(seen.high.y) + 1, m_texels) - low};
  if (scissor.width <= 0 || scissor.height <= 0) return;

  Graphics& graphics = Graphics::Get();
  // The viewport stays whole while the scissor limits the drawing, so redrawn texels line up with
  // those around them.
  graphics.SetTarget(m_target.Get(), {0, 0, m_texels, m_texels});
  graphics.Clear(Graphics::eDepthBuffer, {}, scissor);
  // Projects with the whole area's view but culls with a frustum fitted to `part`, which reaches
  // 14 units further towards the sun to catch casters there.
  const SunView sun{m_view, Frustum(viewOf(m_towardsSun, part)), scissor};
  models.DrawShadowCasters(sun);
  for (const Drawing::Pass& pass : Drawing::GetPasses())
    if (pass.drawShadowCasters) pass.drawShadowCasters(graphics, sun);
}
