#pragma once
#include <memory>
#include <string>

#include "engine/objects/ComponentTypes.h"

class ParticleEffect;

// Plays an effect of content/effects at its object's place. Scaling the object scales the effect.
class ParticleSystem : public Component {
 public:
  void ReadSource(const SourceLine& line);  // effect=Weather/HeavyRain  playing=0
  void OnCreate() override;
  void OnStep() override;
  void OnDestroy() override;

  void SetEffect(const std::string& name);
  void Play();
  void Stop();  // nothing new appears; what lives ends by itself
  bool IsPlaying() const;
  // Emission may pause without touching what lives.
  void SetEmitting(bool emitting) { m_isEmitting = emitting; }
  bool IsEmitting() const { return m_isEmitting; }
  // Any particle left here or below this object?
  bool HasLiveParticles() const;
  size_t GetParticleCount() const;

  struct Simulation;
  const std::shared_ptr<Simulation>& GetSimulation() const { return m_simulation; }

 private:
  std::shared_ptr<Simulation> m_simulation;
  bool m_isEmitting = true, m_isPlaying = true;
};
