#pragma once
#include <vector>

#include "engine/objects/SceneObject.h"

class ParticleSystem;
class Renderer;

// Stops the particle systems on its object and its children while no camera sees the object.
class ParticleSystemOffScreenOpt : public Component {
 public:
  void OnStart() override;
  void OnStep() override;

 private:
  void OnBecameInvisible();
  void OnBecameVisible();

  Ref<Renderer> m_Renderer;
  bool m_WasVisible = false;  // effects keep playing until the object has been seen once
  std::vector<Ref<ParticleSystem>> m_StoppedParticleSystems;
};
