#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Kiv/SVG/particles/Kiv2dParticleEmitter.h"

// A 2-D particle effect of the interface, such as sparkles, made of one or more emitters.
class Kiv2dParticleSystem {
 public:
  static constexpr int PARTICLE_RENDER_CAP_PER_SYSTEM = 300;  // per frame
  static constexpr int PARTICLE_CAP_PER_EMITTER = 150;        // alive at once
  static constexpr float MAX_PARTICLE_EMISSION_RATE = 1000;   // per second

  Kiv2dParticleSystem() = default;
  Kiv2dParticleSystem(const Kiv2dParticleSystem& source);

  // Loads a definition from the built-in resources, such as "2DVFX/LevelUpExplosion", or from a path of the file
  // system. The system is empty when there is no such definition.
  void LoadSystem(const std::string& path, bool isSystemPath = false);
  bool SaveSystem(const std::string& path) const;

  void SetRootOffset(Vector2 offset) { m_rootOffset = offset; }
  void SetOpacity(float opacity) { m_opacity = opacity; }  // multiplies that of each particle
  void Update(float deltaTime);
  void Render(TRWSpriteRenderer* renderer);

  void TriggerEmitters();
  void EnableAllEmitters(bool enable);
  void ClearAllParticles();
  bool HasActiveEmitters() const;
  int GetNumActiveParticles() const;
  Kiv2dParticleEmitter& CreateEmitter(const std::string& texturePath, bool useRawPath);
  void AddEmitter(std::unique_ptr<Kiv2dParticleEmitter> emitter);  // ignores null
  void RemoveEmitter(const Kiv2dParticleEmitter& emitter);
  const std::vector<std::unique_ptr<Kiv2dParticleEmitter>>& GetEmitters() const { return m_Emitters; }

  // How many particles all systems together may still draw in this frame.
  static void SetParticleRenderLimit(bool enable, int limit);
  static bool IsParticleRenderLimitEnabled() { return s_ParticleRenderLimitEnabled; }
  static int GetParticleRenderLimitLeft() { return s_ParticleRenderLimitLeft; }

 private:
  std::vector<std::unique_ptr<Kiv2dParticleEmitter>> m_Emitters;
  Vector2 m_rootOffset{0};
  float m_opacity = 1;
  static inline bool s_ParticleRenderLimitEnabled = false;
  static inline int s_ParticleRenderLimitLeft = 1000;
};
