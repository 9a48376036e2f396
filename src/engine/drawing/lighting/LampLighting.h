#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

struct FrameUniforms;

// Lighting by point lights. The nearest few lamps light models through the frame uniforms; a larger set is baked into
// _LampMap, a light map of the island's ground.
class LampLighting {
 public:
  LampLighting();

  // Selects the lamps nearest to `focus`. By day only one is lit, and dimly. `night` runs from 0 to 1.
  void SelectLamps(Vector3 focus, float night, FrameUniforms& uniforms);
  // Bakes the light map if the selection has changed, and returns whether it did.
  bool UpdateLightMap();

 private:
  GpuResource m_texture, m_target;
  std::vector<Vector4> m_selected;  // two vectors per lamp, as lamps.frag.glsl reads them
  std::optional<std::vector<Vector4>> m_baked;
};
