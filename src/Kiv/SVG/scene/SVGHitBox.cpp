/*
 * Submits a translucent red quad over the hit box's corners if its own flag or the one shared by
 * all hit boxes is set.
 */
#include "Kiv/SVG/scene/SVGHitBox.h"

#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"

void SVGHitBox::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get();
  if (!renderer || !(m_ShowHitBoxes || m_ForceRender)) return;
  TRWSpriteRenderer::Sprite sprite;
  sprite.m_verts = GetCorners();
  sprite.m_color = Colour{1, 0, 0, .75f};
  renderer->SubmitSprite(sprite);
}
