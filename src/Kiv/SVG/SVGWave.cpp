/*
 * Draws a picture as a stack of horizontal strips whose corners a sine wave shifts sideways, so
 * that the picture sways. Render moves the wave on by one step, asks GetOffset for the shift at
 * each boundary between strips and submits the strips from top to bottom. The lower edge of a
 * strip and the upper edge of the next are computed from the same row, so the strips join without
 * gaps.
 */
#include "Kiv/SVG/SVGWave.h"

#include <cmath>

#include "core/framework/KIVNode.h"
#include "engine/base/Random.h"

SVGWave::SVGWave(const SVGWave& source) : SVGTexturedEntity(source), m_NumSprites(source.m_NumSprites) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  m_Sprite.m_texCoords = source.m_Sprite.m_texCoords;
}

float SVGWave::RandomStart() { return Random::Range(0.f, 90.f); }

void SVGWave::OnTextureChanged() {
  m_Sprite.m_material = GetMaterial();
  m_Sprite.m_texCoords = GetPictureCorners();
}

void SVGWave::EnableStutter(float minDelay, float maxDelay) {
  m_StutterEnabled = true;
  m_StutterTimer = 0;
  m_StutterRateMin = minDelay, m_StutterRateMax = maxDelay;
}

// With stutter on, the wave stands still until the countdown runs out, then moves by this one
// delta and draws a new random delay.
void SVGWave::Advance(float delta) {
  if (m_StutterEnabled) {
    m_StutterTimer -= delta;
    if (m_StutterTimer > 0) return;
    m_StutterTimer = Random::Range(m_StutterRateMin, m_StutterRateMax);
  }
  m_WaveTimer += delta * m_WaveSpeed;
}

float SVGWave::GetOffset(float ratio) const {
  // With ratio .125 the factor is .5; from .25 to .75 it is 1.
  const float stiffness = std::min({4 * ratio, 1.f, 4 * (1 - ratio)});  // both ends are held
  return std::sin(ratio * kPi * m_WaveFreq + m_WaveTimer * m_WaveSpeed) * stiffness * GetSize().x * m_WaveScale;
}

void SVGWave::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = RendererIfSeen();
  if (!renderer) return;
  // Comes after the test for a renderer, so a wave that is not drawn does not move on.
  Advance(KIVNode::g_PollRate);

  const Matrix4& world = GetWorldMatrix();
  const auto [low, high] = m_Sprite.m_texCoords;
  const auto edge = [&](int row, float x) {
    const float ratio = float(row) / float(m_NumSprites);
    return ToScene(world, GetAnchor() + Vector2(x + GetOffset(ratio), GetSize().y * ratio));
  };
  TRWSpriteRenderer::Sprite strip = m_Sprite;
  strip.m_color = GetRenderColour();
  for (int i = 0; i < m_NumSprites; i++) {
    const float width = GetSize().x;
    strip.m_verts = {edge(i, 0), edge(i, width), edge(i + 1, 0), edge(i + 1, width)};
    if (!m_tileTexture) {
      // Row 0 is the top of the picture, but texture y grows up, so v falls from high.y to low.y.
      // With four strips over 0 to 1, strip 1 runs from .75 down to .5. A tiled wave skips this
      // and repeats the whole picture in each strip.
      const auto v = [&](int row) { return high.y + (low.y - high.y) * float(row) / float(m_NumSprites); };
      strip.m_texCoords = {Vector2(low.x, v(i + 1)), Vector2(high.x, v(i))};
    }
    renderer->SubmitSprite(strip);
  }
}
