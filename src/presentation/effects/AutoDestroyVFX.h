#pragma once
#include "engine/particles/ParticleSystem.h"

// Destroys its object once all particles on it and its children have died.
class AutoDestroyVFX : public Component {
 public:
  void OnStart() override { m_ParticleSystem = GetObject().GetComponent<ParticleSystem>(); }
  void OnStep() override {
    if (m_ParticleSystem && !m_ParticleSystem->HasLiveParticles()) GetObject().Destroy();
  }

 private:
  Ref<ParticleSystem> m_ParticleSystem;
};
