#pragma once
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/TRWSpriteRenderer.h"
#include "Kiv/SVG/TexturePageLoader.h"

class Json;

// The colours that a particle goes through in its life, evenly spaced.
class Kiv2dParticleGradient {
 public:
  Colour GetCurrentColour(float timeRatio) const;  // white without colours
  std::vector<Colour> m_ColourFrames;
};

struct Kiv2dParticle {
  Vector2 m_Position;  // in the scene, or from the emitter
  Vector2 m_Velocity, m_Acceleration;
  Vector2 m_StartSize, m_EndSize;                                            // from the middle to the edge
  float m_EulerRotation, m_EulerRotationSpeed, m_EulerRotationAcceleration;  // degrees
  float m_StartLifeTime, m_LifeTimeLeft;                                     // seconds
  float GetRatioUsed() const { return m_StartLifeTime > 0 ? clamp01(1 - m_LifeTimeLeft / m_StartLifeTime) : 1; }
};

// Where particles come from, and how they fly, turn, grow and fade. y grows down.
class Kiv2dParticleEmitter {
 public:
  enum EmitterShape { POINT, RADIUS, DONUT, BOX, BOX_OUTLINE };
  static constexpr int PARTICLE_CAP_PER_EMITTER = 150;
  static constexpr float MAX_PARTICLE_EMISSION_RATE = 1000;

  Kiv2dParticleEmitter() = default;
  Kiv2dParticleEmitter(const Kiv2dParticleEmitter& source);  // its settings, without particles

  void SetTexture(const std::string& texturePath, bool useRawPath);
  void SetTexture(std::shared_ptr<const TexturePageLoader::TextureMapping> mapping);
  Json Serialize() const;
  void Deserialise(const Json& json);

  void Trigger();  // starts one that does not go on for ever
  void Clear();    // no particle is left
  void Update(float deltaTime, Vector2 rootOffset);
  // Draws at most `capLeft` particles and returns how many more may be drawn.
  int Render(TRWSpriteRenderer& renderer, Vector2 rootOffset, int capLeft);

  bool IsActive() const;  // particles may still come or fly
  float GetEmissionTimeLeft() const { return m_EmitterLifeTimeLeft; }
  int GetNumActiveParticles() const { return int(m_ActiveParticles.size()); }

  // ---- settings, as the definition files have them ----
  struct Settings {
    bool m_UVAnimationEnabled = false;               // the picture is a grid of frames
    bool m_UVAnimationSpreadFramesOverLife = false;  // else at a fixed rate
    int m_UVAnimationNumFramesX = 1, m_UVAnimationNumFramesY = 1;
    float m_UVAnimationFrameRate = 15;
    float m_EulerRotationMin = 0, m_EulerRotationMax = 0;
    float m_EulerRotationSpeedMin = 0, m_EulerRotationSpeedMax = 0;
    float m_EulerRotationAccelerationMin = 90, m_EulerRotationAccelerationMax = 90;
    Vector2 m_AccelerationMin{0}, m_AccelerationMax{0};
    bool m_EmissionEnabled = true;
    Vector2 m_Position{0};
    EmitterShape m_EmitterShape = RADIUS;
    float m_EmitterRadius = 50;
    Vector2 m_EmitterBoxTL{-100}, m_EmitterBoxBR{100};
    float m_EmissionRate = 10;  // a second
    int m_MaxParticles = 300;
    float m_MinStartDirX = 1, m_MaxStartDirX = 1, m_MinStartDirY = -1, m_MaxStartDirY = -1;
    float m_MinStartSpeed = 100, m_MaxStartSpeed = 200, m_MaxSpeed = 1000;
    float m_MaxEulerRotationSpeed = 90;
    Vector2 m_Gravity{0, 200};
    Vector2 m_MinStartSize{10}, m_MaxStartSize{50}, m_MinEndSize{50}, m_MaxEndSize{100};
    bool m_EndSizeDifferentToStartSize = true;
    float m_MinParticleLifeTime = 2, m_MaxParticleLifeTime = 3;
    bool m_WorldSpaceParticles = true;  // they stay behind when the emitter moves
    bool m_LoopingEmitter = true;
    float m_EmitterLifeTime = 10, m_EmitterStartDelay = 0;  // after a trigger, seconds
    std::string m_TexturePath;
    bool m_useRawTexturePath = true;  // a file, not a picture on a texture page
  };
  Settings m_Settings;
  Kiv2dParticleGradient m_Gradient;

 private:
  void ApplyConstraints();
  void MoveParticles(float deltaTime);
  bool MayEmit(float deltaTime);  // counts a triggered emitter's time down
  void EmitParticle(Vector2 rootOffset);
  Vector2 GetStartPosition() const;
  std::array<Vector2, 2> GetTexCoords(const Kiv2dParticle& particle) const;

  std::vector<Kiv2dParticle> m_ActiveParticles;  // the oldest first
  std::shared_ptr<const TexturePageLoader::TextureMapping> m_mapping;
  float m_EmissionTimer = 0, m_EmitterLifeTimeLeft = 0, m_EmitterDelayLeft = 0;
};
