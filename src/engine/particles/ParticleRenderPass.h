#pragma once
#include "engine/particles/ParticleSurroundings.h"

class Camera;

// Draws the particles of all systems at once, in every camera that sees their layers: far systems first, weather last.
class ParticleRenderPass {
 public:
  static void Prepare();  // registers with the renderer; safe to call again
  static ParticleView ViewOf(const Camera& camera);
};
