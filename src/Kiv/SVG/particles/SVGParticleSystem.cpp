/*
 * Moves and draws the effect in one step, so time passes for its particles only in Render calls
 * made while it is visible.
 */
#include "Kiv/SVG/particles/SVGParticleSystem.h"

#include "Kiv/SVG/SVGHost.h"
#include "core/framework/KIVNode.h"

void SVGParticleSystem::Render() {
  SVGEntity::Render();
  if (!IsVisible()) return;
  m_ParticleSystem.SetRootOffset(Vector2(GetWorldPosition()));
  if (m_FadesWithParents) m_ParticleSystem.SetOpacity(GetRenderColour().a);
  m_ParticleSystem.Update(KIVNode::g_PollRate);
  m_ParticleSystem.Render(SVGHost::Get().renderer.Get());
}
