#pragma once
#include "engine/drawing/cameras/Frustum.h"
#include "engine/drawing/lighting/Atmosphere.h"
#include "engine/drawing/meshes/ModelPainter.h"

class Camera;

// The light that everything in the world shares: sun and sky, haze, the shadows of what stands still, and
// the nearest lamps. Shaders read it as their block "Frame" and a few textures.
class WorldLight {
 public:
  static void SetAtmosphere(const Atmosphere& atmosphere);
  static const Atmosphere& GetAtmosphere();

  // ---- for passes ----
  static const Palette& GetPalette();
  static ModelPainter& GetModels();
  // The ground map and the painted ground, once somebody has them.
  static void SetGroundTextures(Graphics::Id map, Graphics::Id baked);

  // ---- for the renderer ----
  // Once a frame, before the first camera: draws shadows anew where they have changed.
  static void BeginFrame();
  // Tells all shaders what this camera sees.
  static void Aim(const Camera& camera, const Matrix4& viewProjection);
  static Frustum GetLastView();
  static void JitterProjection(Vector2 pixels);  // against where it was aimed
  // Everything on which the look of still things depends, in a form that can only be compared. Passes whose still
  // things change say so.
  static std::string GetStaticCacheKey();
  static void InvalidateStatic();
  // What the ground under a lying shadow is multiplied with, and how strongly things glow.
  static Vector3 GetShade();
  static float GetGlowStrength();
};
