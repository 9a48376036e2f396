/*
 * Writes a layer's queue number into the object's materials at start and once more in the first
 * step, after which the component disables itself.
 */
#include "presentation/camera/SetRenderQueue.h"

#include "engine/drawing/Renderer.h"
#include "engine/objects/ComponentTypes.h"

void SetRenderQueue::Describe(ComponentFields<SetRenderQueue>& fields) {
  fields.Add("m_DesiredRenderQueueLayer", &SetRenderQueue::m_DesiredRenderQueueLayer);
}

void SetRenderQueue::OnStart() { RefreshQueue(); }

// Applies the queue again, in case another component replaced the materials in its OnStart.
void SetRenderQueue::OnStep() {
  RefreshQueue();
  SetEnabled(false);
}

void SetRenderQueue::RefreshQueue() {
  Renderer* renderer = GetObject().GetComponent<Renderer>();
  if (!renderer) return;
  const int queue = RenderQueue::LayerLookup(m_DesiredRenderQueueLayer);
  // The shared material is changed in place, so other objects that use it get this queue too.
  if (const auto& shared = renderer->GetSharedMaterial()) shared->m_RenderQueue = queue;
  for (size_t i = 0; i < renderer->GetMaterialCount(); i++)
    if (Material* material = renderer->GetOwnMaterial(i)) material->m_RenderQueue = queue;
}
