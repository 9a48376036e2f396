#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "Kiv/SVG/particles/Kiv2dParticleSettings.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "Kiv/SVG/sprites/TexturePageLoader.h"

class Json;

struct Kiv2dParticle {
  Vector2 m_Position;  // in scene space, or relative to the emitter
  Vector2 m_Velocity, m_Acceleration;
  Vector2 m_StartSize, m_EndSize;                                            // half the width and height
  float m_EulerRotation, m_EulerRotationSpeed, m_EulerRotationAcceleration;  // degrees
  float m_StartLifeTime, m_LifeTimeLeft;                                     // seconds
  float m_RatioUsed;                                                         // of its life, from 0 to 1
};

// Spawns, moves and draws particles. The settings may be changed at any time.
class Kiv2dParticleEmitter : public Kiv2dParticleSettings {
 public:
  Kiv2dParticleEmitter() = default;
  Kiv2dParticleEmitter(const Kiv2dParticleEmitter& source);  // its settings, without particles

  // ---- definition ----
  Json Serialize() const;
  void Deserialise(const Json& json);
  void ApplyConstraints();  // keeps the number of particles and their rate within the caps of all systems
  // Keeps the previous texture when the new one is not found.
  void SetTexture(const std::string& texturePath, bool useRawPath);
  void SetTexture(const TexturePageLoader::TextureMapping& mapping);
  void SetTexture(std::shared_ptr<Material> material, Vector2 uvMin, Vector2 uvMax);

  // ---- life ----
  void Trigger();  // starts an emitter that does not loop
  void Clear();    // removes all particles and ends what Trigger started
  void Update(float deltaTime, Vector2 rootOffset);
  void EmitParticle(Vector2 rootOffset);  // does nothing at the particle limit
  // Draws at most `capLeft` particles, with their opacity multiplied, and returns how many more may be drawn.
  int Render(TRWSpriteRenderer& renderer, Vector2 rootOffset, float opacity, int capLeft);

  bool IsActive() const;  // particles are alive or may still be emitted
  float GetEmissionTimeLeft() const { return m_EmitterLifeTimeLeft; }
  int GetNumActiveParticles() const { return int(m_ActiveParticles.size()); }

 private:
  void MoveParticles(float deltaTime);
  bool MayEmit(float deltaTime);  // counts a triggered emitter's time down
  Vector2 GetStartPosition() const;
  std::array<Vector2, 2> GetUVFrame(const Kiv2dParticle& particle) const;

  std::vector<Kiv2dParticle> m_ActiveParticles;  // oldest first; the storage of dead particles is reused
  TRWSpriteRenderer::Sprite m_SpriteTemplate;    // holds the material and the full texture rectangle
  float m_EmissionTimer = 0, m_EmitterLifeTimeLeft = 0, m_EmitterDelayLeft = 0;
};
