#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/ColourBytes.h"
#include "engine/particles/ParticleEffect.h"
#include "engine/particles/ParticleSurroundings.h"

// One corner of a particle's quad in the world.
struct ParticleVertex {
  Vector3 position;
  Vector2 uv;
  ColourBytes colour;
  uint8_t glow, unused[3] = {};
};
static_assert(sizeof(ParticleVertex) == 28);

// The live particles of one effect. Once its vectors have grown, a step allocates no memory.
class ParticleSimulation {
 public:
  explicit ParticleSimulation(std::shared_ptr<const ParticleEffect> effect);

  void Restart();  // restarts emission and keeps the live particles
  // Advances all particles by one game step. While `emits` is false, the effect's own time stands still.
  void Step(const Matrix4& transform, const ParticleView* view, bool emits);

  size_t GetCount() const;
  // Whether more particles will be emitted.
  bool HasMore() const;
  bool FillsView() const;

  // Appends four corners for each particle that can be seen: upper left, upper right, lower left, lower right.
  void AddQuads(const ParticleView& view, std::vector<ParticleVertex>& vertices) const;

 private:
  struct Particle {
    Vector3 position, velocity;
    float size, angle, spin, phase;  // angles in radians
    float life, lifeLeft;
    float restLeft;  // seconds on the ground; below 0 while it moves
    float ground;    // height below it
    int colourChoice;
  };
  // The live particles of one emitter, oldest first.
  struct EmitterState {
    std::vector<Particle> particles;
    float due = 0;
    Rect sprite;
  };
  struct Splash {
    size_t emitter;
    int count;
    Vector3 position;
  };

  void Emit(size_t emitter, const Matrix4& transform, const ParticleView* view);
  void Spawn(size_t emitter, const Matrix4& transform, const ParticleView* view);
  // Returns false when the particle has expired.
  bool Move(const ParticleEmitter& emitter, Particle& particle, const ParticleView* view, float slowing);
  bool Land(const ParticleEmitter& emitter, Particle& particle);
  static Vector3 GetVelocity(const ParticleEmitter& emitter, const Particle& particle, float zoom);
  static void AddQuad(const ParticleEmitter& emitter, const Particle& particle, const Rect& sprite,
                      const ParticleView& view, std::vector<ParticleVertex>& vertices);

  std::shared_ptr<const ParticleEffect> m_effect;
  std::vector<EmitterState> m_emitters;  // one per emitter
  std::vector<Splash> m_splashes;
  float m_age = 0, m_scale = 1;
};
