#pragma once
#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"

class ParticleSimulation;

// Plays an effect of content/effects at its object's position. Scaling the object scales the effect.
class ParticleSystem : public Component {
 public:
  ParticleSystem();
  ~ParticleSystem() override;
  void ReadSource(const SourceLine& line);  // effect=Weather/HeavyRain  playing=0
  void OnCreate() override;
  void OnStep() override;
  void OnDestroy() override;

  void SetEffect(const std::string& name);
  void Play();  // from the beginning, unless it plays already
  void Stop();  // stops emitting; live particles run out
  // An effect with an end stops by itself.
  bool IsPlaying() const;
  // Pauses or resumes emission without affecting live particles.
  void SetEmitting(bool emitting) { m_isEmitting = emitting; }
  bool IsEmitting() const { return m_isEmitting; }
  // Whether this object or a descendant has live particles, or will emit more.
  bool HasLiveParticles() const;
  size_t GetParticleCount() const;

  // Null without an effect.
  const ParticleSimulation* GetSimulation() const { return m_simulation.get(); }

 private:
  std::unique_ptr<ParticleSimulation> m_simulation;
  std::string m_effect;
  bool m_isEmitting = true, m_isPlaying = true;
};
