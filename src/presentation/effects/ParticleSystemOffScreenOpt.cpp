#include "presentation/effects/ParticleSystemOffScreenOpt.h"

#include "engine/drawing/Renderer.h"
#include "engine/particles/ParticleSystem.h"

void ParticleSystemOffScreenOpt::OnStart() { m_Renderer = GetObject().GetComponent<Renderer>(); }

void ParticleSystemOffScreenOpt::OnStep() {
  if (!m_Renderer || m_Renderer->IsVisible() == m_WasVisible) return;
  m_WasVisible = !m_WasVisible;
  if (m_WasVisible)
    OnBecameVisible();
  else
    OnBecameInvisible();
}

void ParticleSystemOffScreenOpt::OnBecameInvisible() {
  for (ParticleSystem* system : GetObject().GetComponentsInTree<ParticleSystem>()) {
    if (!system->IsPlaying()) continue;
    system->Stop();
    m_StoppedParticleSystems.emplace_back(system);
  }
}

void ParticleSystemOffScreenOpt::OnBecameVisible() {
  for (const Ref<ParticleSystem>& system : m_StoppedParticleSystems)
    if (system) system->Play();
  m_StoppedParticleSystems.clear();
}
