#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Kiv/SVG/particles/Kiv2dParticleEmitter.h"

// An effect over the interface, such as sparkles or flying drops: some emitters that act together.
class Kiv2dParticleSystem {
 public:
  static constexpr int PARTICLE_RENDER_CAP_PER_SYSTEM = 300;  // drawn in a frame
  static constexpr int PARTICLE_CAP_PER_EMITTER = 150;        // alive at once
  static constexpr float MAX_PARTICLE_EMISSION_RATE = 1000;   // a second

  Kiv2dParticleSystem() = default;
  Kiv2dParticleSystem(const Kiv2dParticleSystem& source);

  // A definition from the built-in resources ("2DVFX/LevelUpExplosion"), or from a file of the system. Without one the
  // system is empty.
  void LoadSystem(const std::string& path, bool isSystemPath = false);
  bool SaveSystem(const std::string& path) const;

  void SetRootOffset(Vector2 offset) { m_rootOffset = offset; }
  void Update(float deltaTime);
  void Render(TRWSpriteRenderer* renderer);

  void TriggerEmitters();
  void EnableAllEmitters(bool enable);
  void ClearAllParticles();
  bool HasActiveEmitters() const;
  int GetNumActiveParticles() const;
  Kiv2dParticleEmitter& CreateEmitter(const std::string& texturePath, bool useRawPath);
  void AddEmitter(std::unique_ptr<Kiv2dParticleEmitter> emitter);  // null adds nothing
  void RemoveEmitter(const Kiv2dParticleEmitter& emitter);
  const std::vector<std::unique_ptr<Kiv2dParticleEmitter>>& GetEmitters() const { return m_Emitters; }

  // How many particles all systems together may still draw in this frame.
  static void SetParticleRenderLimit(bool enable, int limit);
  static bool IsParticleRenderLimitEnabled() { return s_ParticleRenderLimitEnabled; }
  static int GetParticleRenderLimitLeft() { return s_ParticleRenderLimitLeft; }

 private:
  std::vector<std::unique_ptr<Kiv2dParticleEmitter>> m_Emitters;
  Vector2 m_rootOffset{0};
  static inline bool s_ParticleRenderLimitEnabled = false;
  static inline int s_ParticleRenderLimitLeft = 1000;
};
