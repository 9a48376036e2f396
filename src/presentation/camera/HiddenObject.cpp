/*
 * Switches off the object's renderer at start, then disables itself.
 */
#include "presentation/camera/HiddenObject.h"

#include "engine/drawing/Renderer.h"

void HiddenObject::OnStart() {
  if (Renderer* renderer = GetObject().GetComponent<Renderer>()) renderer->SetEnabled(false);
  SetEnabled(false);
}
