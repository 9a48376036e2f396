#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/backends/Graphics.h"

struct FrameUniforms;

// Lighting by point lights. The nearest few illuminate models through the frame uniforms, and a larger set is baked
// into _PointLightMap, a light map of the island's ground.
class PointLighting {
 public:
  PointLighting();

  // Selects the lights nearest to `focus`. By day only one is on, and it is dim. `night` runs from 0 to 1.
  void SelectLights(Vector3 focus, float night, FrameUniforms& uniforms);
  // Bakes the light map if the selection has changed, and returns whether it did.
  bool UpdateLightMap();

 private:
  GpuResource m_texture, m_target;
  std::vector<Vector4> m_selected;  // two vectors per light, in the format of pointlights.frag.glsl
  std::optional<std::vector<Vector4>> m_baked;
};
