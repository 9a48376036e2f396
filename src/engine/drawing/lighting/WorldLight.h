#pragma once
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/lighting/Atmosphere.h"
#include "engine/drawing/meshes/ModelRenderPass.h"

class Camera;

// The entry point to the world's lighting: sun, sky, haze, static shadows and point lights. It coordinates
// FrameUniforms, StaticShadows, PointLighting and LookupTextures, whose results reach shaders as the uniform block
// "Frame" and as global textures.
class WorldLight {
 public:
  static void SetAtmosphere(const Atmosphere& atmosphere);
  static const Atmosphere& GetAtmosphere();

  // ---- for passes ----
  static const Palette& GetPalette();
  static ModelRenderPass& GetModels();
  // Publishes the ground map and the baked ground texture to all shaders.
  static void SetGroundTextures(Graphics::Id map, Graphics::Id baked);

  // ---- for the renderer ----
  // Call once per frame before the first camera. Updates the shadow map.
  static void BeginFrame();
  // Uploads the frame uniforms for a camera.
  static void Aim(const Camera& camera, const Matrix4& viewProjection);
  static Frustum GetLastView();
  static void JitterProjection(Vector2 pixels);  // relative to the projection given to Aim
  // An opaque key that changes whenever static geometry would look different. A static pass calls InvalidateStatic when
  // its output changes.
  static std::string GetStaticCacheKey();
  static void InvalidateStatic();
  // The colour by which planar shadows multiply the ground, and the strength of glow sprites.
  static Vector3 GetShade();
  static float GetGlowStrength();
};
