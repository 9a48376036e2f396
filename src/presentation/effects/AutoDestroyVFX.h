#pragma once
#include "engine/particles/ParticleSystem.h"

// Removes its object once the last particle there and below has died.
class AutoDestroyVFX : public Component {
 public:
  void OnStart() override { m_ParticleSystem = GetObject().GetComponent<ParticleSystem>(); }
  void OnStep() override {
    if (m_ParticleSystem && !m_ParticleSystem->HasLiveParticles()) GetObject().Destroy();
  }

 private:
  Ref<ParticleSystem> m_ParticleSystem;
};
