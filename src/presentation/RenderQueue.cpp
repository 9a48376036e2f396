/*
 * Turns a layer into a queue number and writes it into the materials of an object. SetRenderQueue
 * does so at its start and once more in its first step, then switches itself off. A later change
 * of layer or material therefore needs a call of RefreshQueue.
 */
#include "presentation/RenderQueue.h"

#include "engine/base/Log.h"
#include "engine/drawing/Renderer.h"

int RenderQueue::LayerLookup(LAYER layer) {
  constexpr int kFirst = 1010, kStep = 10;
  // Terrain_20 gives 1010, Terrain_0 gives 1210 and Sea 1220, so lower tiers come later and the
  // sea last.
  if (layer >= Terrain_20 && layer <= Sea) return kFirst + (layer - Terrain_20) * kStep;
  if (layer != DEFAULT)
    logError("Unknown render layer " + (layer == NUM_LAYERS ? "NUM_LAYERS" : std::to_string(layer)));
  return -1;
}

void SetRenderQueue::Describe(ComponentFields<SetRenderQueue>& fields) {
  fields.Add("m_DesiredRenderQueueLayer", &SetRenderQueue::m_DesiredRenderQueueLayer);
}

void SetRenderQueue::OnStart() { RefreshQueue(); }

// Once more, after whoever gave the object other materials in its start.
void SetRenderQueue::OnStep() {
  RefreshQueue();
  SetEnabled(false);
}

void SetRenderQueue::RefreshQueue() {
  Renderer* renderer = GetObject().GetComponent<Renderer>();
  if (!renderer) return;
  const int queue = RenderQueue::LayerLookup(m_DesiredRenderQueueLayer);
  for (size_t i = 0; i < renderer->GetMaterialCount(); i++)
    if (Material* material = renderer->GetOwnMaterial(i)) material->m_RenderQueue = queue;
}

void HiddenObject::OnStart() {
  if (Renderer* renderer = GetObject().GetComponent<Renderer>()) renderer->SetEnabled(false);
  SetEnabled(false);
}
