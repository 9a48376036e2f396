#pragma once
#include <functional>

#include "engine/base/Maths.h"

// The environment that affects all particles.
struct ParticleSurroundings {
  Vector3 wind{0};                                      // units per second; the weather keeps it up to date
  std::function<float(float x, float z)> groundHeight;  // the height of the terrain or the sea

  // These follow the world's lighting.
  float skyLight = 1;  // applies to particles that do not glow
  int season = 1;      // row of the palette

  static ParticleSurroundings& Get();
};

// The camera as particles see it; `view` effects fill its frustum. Screen positions are given as the tangents of their
// angles to the right and upwards.
struct ParticleView {
  Vector3 position{0}, forward = kForward, right = kRight, up = kUp;
  float halfHeight = .364f, halfWidth = .647f;  // tangents at the edges of the viewport
  float pixel = .001f;                          // tangent of one pixel
  float level = 0;                              // the height of the ground that it looks at

  float GetDistance(Vector3 point) const { return glm::dot(point - position, forward); }
  Vector2 ToView(Vector3 point) const;
  Vector3 FromView(Vector2 point, float distance) const {
    return position + (forward + right * point.x + up * point.y) * distance;
  }
  // The size of weather particles relative to the default field of view of 40 degrees, so that they look the same at
  // every zoom.
  float GetZoom() const { return halfHeight / .36397f; }
};
