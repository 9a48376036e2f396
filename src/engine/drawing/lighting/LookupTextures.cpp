/*
 * Builds two textures at start-up and publishes them under global names for shaders to sample. The
 * noise is computed on the CPU, normalised for each channel and given mipmaps. The palette becomes
 * a small table with one column per colour and one row per season.
 */
#include "engine/drawing/lighting/LookupTextures.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/ColourBytes.h"
#include "engine/base/Noise.h"
#include "engine/base/Palette.h"

namespace {

constexpr int kNoiseSide = 256;

// Four channels of tiling value noise, each stretched to cover 0 to 1.
std::vector<uint8_t> makeNoise(int side) {
  std::vector<uint8_t> texels(size_t(side * side * 4));
  std::vector<float> values(size_t(side * side));
  for (uint32_t channel = 0; channel < 4; channel++) {
    std::fill(values.begin(), values.end(), 0.f);
    // Each octave doubles the number of cells, from 4 to 64 across, and has .55 times the strength
    // of the one before.
    for (uint32_t octave = 0; octave < 5; octave++) {
      const uint32_t cells = 4u << octave;
      const float strength = std::pow(.55f, float(octave));
      const auto at = [&](uint32_t x, uint32_t y) {
        // Wrapping the cell coordinates makes the right and bottom edges meet the left and top
        // ones, so the texture tiles. The shift leaves 24 bits, which the division maps to 0 up to
        // but not including 1.
        return float(hashBits(x % cells * 7919u + y % cells * 104729u + octave * 31 + channel * 977) >> 8) / 16777216.f;
      };
      for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
          // With 256 texels and 4 cells, x = 96 gives u = 1.5: halfway between lattice points 1
          // and 2.
          const float u = float(x) / float(side) * float(cells), v = float(y) / float(side) * float(cells);
          const auto a = uint32_t(u), b = uint32_t(v);
          const float s = smoothStep(0, 1, u - float(a)), t = smoothStep(0, 1, v - float(b));
          values[size_t(y * side + x)] +=
              strength * lerp(lerp(at(a, b), at(a + 1, b), s), lerp(at(a, b + 1), at(a + 1, b + 1), s), t);
        }
    }
    std::vector<float> sorted = values;
    std::sort(sorted.begin(), sorted.end());
    // Ignores the extreme values at both ends, 595 of 65536 for a side of 256, so that a few
    // outliers do not flatten the contrast. They are clamped below. `side` must be at least 11, or
    // rim is 0 and the index for `high` runs past the end.
    const size_t rim = sorted.size() / 110;
    const float low = sorted[rim], high = sorted[sorted.size() - rim];
    for (size_t i = 0; i < values.size(); i++)
      texels[i * 4 + channel] = uint8_t(clamp01((values[i] - low) / (high - low)) * 255);
  }
  return texels;
}

}  // namespace

LookupTextures::LookupTextures(const Palette& palette) {
  Graphics& graphics = Graphics::Get();
  // Nine levels take 256 texels down to 1.
  m_noise = {Graphics::eTexture,
             graphics.MakeTexture({.width = kNoiseSide, .height = kNoiseSide, .levels = 9, .repeats = true})};
  graphics.FillTexture(m_noise.Get(), 0, {0, 0, kNoiseSide, kNoiseSide}, makeNoise(kNoiseSide).data());
  graphics.GenerateMipmaps(m_noise.Get());

  std::vector<ColourBytes> texels;
  for (int season = 0; season < Palette::kSeasons; season++)
    for (int i = 0; i < palette.Count(); i++) texels.emplace_back(palette.Get(season, i));
  // A texture needs at least one column, even for an empty palette; its contents are then left
  // unset.
  const int width = std::max(palette.Count(), 1);
  // Smoothing would blend neighbouring palette entries, which are unrelated colours.
  m_palette = {Graphics::eTexture,
               graphics.MakeTexture({.width = width, .height = Palette::kSeasons, .isSmooth = false})};
  if (!texels.empty()) graphics.FillTexture(m_palette.Get(), 0, {0, 0, width, Palette::kSeasons}, texels.data());

  graphics.SetGlobalTexture("_Noise", m_noise.Get());
  graphics.SetGlobalTexture("_Palette", m_palette.Get());
}
