#pragma once
#include "Kiv/SVG/particles/Kiv2dParticleSystem.h"
#include "Kiv/SVG/scene/SVGEntity.h"

// A particle effect positioned in a scene. Its particles are paused while it is hidden.
class SVGParticleSystem final : public SVGEntity {
 public:
  SVGParticleSystem() = default;
  explicit SVGParticleSystem(const SVGParticleSystem& source)
      : SVGEntity(source), m_ParticleSystem(source.m_ParticleSystem), m_FadesWithParents(source.m_FadesWithParents) {}

  void LoadSystem(const std::string& path) { m_ParticleSystem.LoadSystem(path); }
  void Trigger() { m_ParticleSystem.TriggerEmitters(); }
  void EnableAllEmitters(bool enable) { m_ParticleSystem.EnableAllEmitters(enable); }
  void ClearAllParticles() { m_ParticleSystem.ClearAllParticles(); }
  Kiv2dParticleEmitter& CreateEmitter(const std::string& texturePath, bool useRawPath) {
    return m_ParticleSystem.CreateEmitter(texturePath, useRawPath);
  }
  void RemoveEmitter(const Kiv2dParticleEmitter& emitter) { m_ParticleSystem.RemoveEmitter(emitter); }
  const auto& GetEmitters() const { return m_ParticleSystem.GetEmitters(); }
  bool HasActiveParticles() const { return m_ParticleSystem.HasActiveEmitters(); }
  int GetNumActiveParticles() const { return m_ParticleSystem.GetNumActiveParticles(); }
  // Unless this is set, the particles stay opaque while the groups that contain the effect fade out.
  void SetFadesWithParents(bool fades) { m_FadesWithParents = fades; }

  void Render() override;

 private:
  Kiv2dParticleSystem m_ParticleSystem;
  bool m_FadesWithParents = false;
};
