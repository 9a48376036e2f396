#pragma once
#include "engine/drawing/lighting/ShadowMap.h"

// Keeps _ShadowMap, the island-wide shadow map of static geometry, up to date. A few changes are redrawn at once. Many
// changes, as while a world loads, are deferred until they stop and then cause one full redraw.
class StaticShadows {
 public:
  StaticShadows();

  // Call once per frame. Returns whether the whole map was redrawn.
  bool Update(ModelRenderPass& models, Vector3 towardsSun);
  const Matrix4& GetView() const { return m_map.GetView(); }

 private:
  ShadowMap m_map;
  // The sun direction and the number of render passes at the last full redraw.
  Vector3 m_towardsSun{0};
  size_t m_passCount = 0;
  int m_framesUntilRedraw = 0;  // 0: no full redraw is pending
  int m_quietFrames = 0;        // since the last frame with many changes
};
