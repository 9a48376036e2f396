/*
 * Draws an image as a stack of horizontal strips and shifts their edges sideways along a moving
 * sine wave. Each render that is not skipped by BeginRender first advances the wave by one step,
 * so the wave rests while the entity is transparent.
 */
#include "Kiv/SVG/scene/SVGWave.h"

#include <algorithm>
#include <cmath>

#include "core/framework/KIVNode.h"
#include "engine/base/Random.h"

SVGWave::SVGWave(const SVGWave& source) : SVGTexturedEntity(source), m_NumSprites(source.m_NumSprites) {
  m_TexCoord = source.m_TexCoord;
}

float SVGWave::RandomStart() { return Random::Range(0.f, 90.f); }

void SVGWave::SetNumSegments(int segments) {
  // At least one strip, since Render divides by this number.
  m_NumSprites = std::max(segments, 1);
  m_Sprite = {};
}

void SVGWave::EnableStutter(float minDelay, float maxDelay) {
  m_StutterEnabled = true;
  // With no delay pending, the next step moves the wave at once and draws the first random delay.
  m_StutterTimer = 0;
  m_StutterRateMin = minDelay, m_StutterRateMax = maxDelay;
}

void SVGWave::Advance(float delta) {
  if (m_StutterEnabled) {
    m_StutterTimer -= delta;
    // The wave stands still during a delay and moves on by a single step when it ends.
    if (m_StutterTimer > 0) return;
    if (m_StutterTimer < 0) m_StutterTimer = Random::Range(m_StutterRateMin, m_StutterRateMax);
  }
  m_WaveTimer += delta * m_WaveSpeed;
}

float SVGWave::GetOffset(float ratio) const {
  // The sway grows over the first quarter of the height and fades over the last: a ratio of .125
  // gives .5, and .25 to .75 give 1.
  const float sway = std::min({4 * ratio, 1.f, 4 * (1 - ratio)});  // the top and bottom edges stay in place
  return std::sin(ratio * kPi * m_WaveFreq + m_WaveTimer * m_WaveSpeed) * sway * GetSize().x * m_WaveScale;
}

void SVGWave::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  if (!renderer) return;
  Advance(KIVNode::g_PollRate);

  const Vector2 width(GetSize().x, 0), low = m_TexCoord[0], high = m_TexCoord[1];
  const auto leftEdge = [&](float ratio) { return GetAnchor() + Vector2(GetOffset(ratio), GetSize().y * ratio); };
  for (int i = 0; i < m_NumSprites; i++) {
    const float from = float(i) / float(m_NumSprites), to = float(i + 1) / float(m_NumSprites);
    // The bottom edge comes from the same ratio as the next strip's top edge, so the strips join
    // without gaps.
    const Vector2 top = leftEdge(from), bottom = leftEdge(to);
    // Without tiling, the texture is spread over the strips, its lower edge at the top.
    const std::array strip{Vector2(low.x, lerp(low.y, high.y, to)), Vector2(high.x, lerp(low.y, high.y, from))};
    SubmitQuad(*renderer, {top, top + width, bottom, bottom + width}, m_tileTexture ? m_TexCoord : strip);
  }
}
