/*
 * Advances a texture offset by the frame time and writes it to the renderer's own material;
 * without a renderer nothing is written.
 */
#include "presentation/sea/ScrollingWater.h"

#include "engine/base/Clock.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

void ScrollingWater::Describe(ComponentFields<ScrollingWater>& fields) {
  fields.Add("m_FlowDir", &ScrollingWater::m_FlowDir)
      .Add("m_CircularFlow", &ScrollingWater::m_CircularFlow)
      .Add("m_Speed", &ScrollingWater::m_Speed);
}

void ScrollingWater::OnStart() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  // In a circle the offset is itself the rotating vector, so the length of m_FlowDir is the
  // circle's radius.
  if (m_CircularFlow) m_Offset = m_FlowDir;
  const Material* material = m_Renderer ? m_Renderer->GetSharedMaterial().get() : nullptr;
  if (material && material->m_Texture) material->m_Texture->SetWrap(Texture::eRepeat);
}

void ScrollingWater::OnStep() {
  const float step = Clock::GetDelta() * m_Speed;
  if (m_CircularFlow) {
    m_Offset = Vector2(rotate(aboutAxis(kForward, step), Vector3(m_Offset, 0)));
  } else {
    m_Offset += m_FlowDir * step;
    // Whole units make no difference to a repeating texture, so 1.03 becomes .03 and the offset
    // stays small enough to be precise.
    for (int axis = 0; axis < 2; axis++) {
      while (m_Offset[axis] > 1) m_Offset[axis] -= 1;
      while (m_Offset[axis] < 0) m_Offset[axis] += 1;
    }
  }
  if (Material* material = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr) material->m_TextureOffset = m_Offset;
}
