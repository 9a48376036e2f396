#pragma once
#include "engine/drawing/backends/Graphics.h"

class Palette;

// Creates the constant textures that all world shaders can sample: _Noise and _Palette.
class LookupTextures {
 public:
  explicit LookupTextures(const Palette& palette);
  bool IsValid() const { return bool(m_noise); }  // false once the graphics backend has been replaced

 private:
  GpuResource m_noise, m_palette;
};
