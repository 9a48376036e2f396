#pragma once
#include "engine/base/Maths.h"

struct Atmosphere;
class Camera;
class Palette;

// The uniform block "Frame" that all world shaders read. Its layout must match world.glsl, which explains each field.
struct FrameUniforms {
  static constexpr size_t kPointLightCount = 4;

  Matrix4 viewProjection, toShadowMap;
  Vector4 eye, sun, sunLight, skyLight, groundLight, hazeColour, haze, air, tone, look, viewport, mapArea,
      bakedGroundArea;
  Vector4 pointLightPosition[kPointLightCount], pointLightColour[kPointLightCount], ground[12], sea[5];

  void SetAtmosphere(const Atmosphere& mood, const Palette& palette);
  void SetCamera(const Camera& camera, const Matrix4& cameraViewProjection);
  void Upload() const;
};

// Rounds a light intensity to discrete steps, so that a slow fade does not invalidate cached frames every frame.
float quantiseLight(float intensity);
