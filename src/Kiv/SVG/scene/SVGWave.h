#pragma once
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// An image that sways like cloth in the wind, drawn as strips whose edges follow a wave.
class SVGWave final : public SVGTexturedEntity {
 public:
  SVGWave() : SVGTexturedEntity(SVGEntityType_Wave) {}
  explicit SVGWave(const SVGWave& source);  // copies neither the wave settings nor the texture

  void SetNumSegments(int segments);  // call before setting the texture, since new segments have none
  void SetWaveScale(float scale) { m_WaveScale = scale; }  // as a fraction of the width
  void SetWaveSpeed(float speed) { m_WaveSpeed = speed; }
  void SetWaveFreq(float frequency) { m_WaveFreq = frequency; }  // half waves over the height
  void SetTileTexture(bool tile) { m_tileTexture = tile; }       // every strip shows the whole texture

  // The wave then advances only after random delays between these two, in seconds.
  void EnableStutter(float minDelay, float maxDelay);
  void DisableStutter() { m_StutterEnabled = false; }

  // The sideways offset at a fraction of the height.
  float GetOffset(float ratio) const;
  void Render() override;

 private:
  static float RandomStart();
  void Advance(float delta);

  int m_NumSprites = 10;
  float m_WaveTimer = RandomStart();
  float m_WaveScale = .5f, m_WaveSpeed = 3, m_WaveFreq = 2;
  bool m_StutterEnabled = false;
  float m_StutterTimer = 0, m_StutterRateMin = 0, m_StutterRateMax = .1f;
  bool m_tileTexture = true;
};
