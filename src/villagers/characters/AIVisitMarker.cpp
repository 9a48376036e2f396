/*
 * Switches off the marker's own renderer when it starts, leaving only the position.
 */
#include "villagers/characters/AIVisitMarker.h"

#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"

void AIVisitMarker::OnStart() {
  if (auto* renderer = GetObject().GetComponent<Renderer>()) renderer->SetEnabled(false);
}
