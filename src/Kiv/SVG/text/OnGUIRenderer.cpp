/*
 * Keeps a list of entities without duplicates and calls their OnGUIRender in order of registration
 * whenever the component receives OnGui.
 */
#include "Kiv/SVG/text/OnGUIRenderer.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGEntity.h"
#include "engine/objects/Scenes.h"

bool OnGUIRenderer::IsInstanced() { return bool(s_Instance); }

OnGUIRenderer& OnGUIRenderer::Instance() {
  if (!s_GO) s_GO = &Scenes::CreateObject("OnGUIRenderer");
  // Tested separately, so an existing object can receive a new component.
  if (!s_Instance) s_Instance = &s_GO->AddComponent<OnGUIRenderer>();
  return *s_Instance;
}

void OnGUIRenderer::RegisterEntity(SVGEntity& entity) {
  if (std::find(m_SVGEntities.begin(), m_SVGEntities.end(), &entity) == m_SVGEntities.end())
    m_SVGEntities.push_back(&entity);
}

void OnGUIRenderer::OnGui() {
  for (SVGEntity* entity : m_SVGEntities) entity->OnGUIRender();
}
