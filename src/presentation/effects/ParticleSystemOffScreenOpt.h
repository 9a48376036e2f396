#pragma once
#include <vector>

#include "engine/objects/ComponentTypes.h"

class ParticleSystem;
class Renderer;

// Lets the effects on and below its object rest while no camera sees the object itself.
class ParticleSystemOffScreenOpt : public Component {
 public:
  void OnStart() override;
  void OnStep() override;

 private:
  void OnBecameInvisible();
  void OnBecameVisible();

  Ref<Renderer> m_Renderer;
  bool m_WasVisible = false;  // what nobody has seen yet plays on: its first picture may come at any time
  std::vector<Ref<ParticleSystem>> m_StoppedParticleSystems;
};
