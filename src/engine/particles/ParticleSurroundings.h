#pragma once
#include <functional>

#include "engine/base/Maths.h"

// What the world does to all particles.
struct ParticleSurroundings {
  Vector3 wind{0};                                      // units a second; the weather keeps it up to date
  std::function<float(float x, float z)> groundHeight;  // land or water, until somebody knows better

  // Follow the light of the world.
  float skyLight = 1;  // on those that shine in no light of their own
  int season = 1;      // row of the palette

  static ParticleSurroundings& Get();
};

// The eye that looks at particles; `view` effects fill what it sees. Places in its picture are told as the tangents of
// their angles to the right and upwards.
struct ParticleView {
  Vector3 position{0}, forward = kForward, right = kRight, up = kUp;
  float halfHeight = .364f, halfWidth = .647f;  // tangents at the edges of the picture
  float pixel = .001f;                          // tangent of one pixel
  float level = 0;                              // of the ground that it looks at

  float GetDistance(Vector3 point) const { return glm::dot(point - position, forward); }
  Vector2 ToPicture(Vector3 point) const;
  Vector3 FromPicture(Vector2 place, float distance) const {
    return position + (forward + right * place.x + up * place.y) * distance;
  }
  // How much smaller everything looks than at the usual field of view of 40 degrees.
  float GetZoom() const { return halfHeight / .36397f; }
};
