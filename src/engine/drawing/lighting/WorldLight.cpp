/*
 * Owns the lighting state and drives it through the frame. BeginFrame applies the atmosphere and
 * updates the static shadows; Aim then sets up one camera, selects its lights and uploads the
 * result. Both work on the single Lighting object, which is rebuilt when the graphics backend
 * changes. staticVersion counts redraws of shadows and light map, so that GetStaticCacheKey
 * changes with them.
 */
#include "engine/drawing/lighting/WorldLight.h"

#include <memory>

#include "engine/base/Palette.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/FrameUniforms.h"
#include "engine/drawing/lighting/LookupTextures.h"
#include "engine/drawing/lighting/PointLighting.h"
#include "engine/drawing/lighting/StaticShadows.h"
#include "engine/files/Resources.h"

namespace {

constexpr int kWorldLayer = 0;
constexpr float kFocusDistance = 38;  // from the camera to the point around which lights are selected

// Everything that lives as long as one graphics backend.
struct Lighting {
  ModelRenderPass models{WorldLight::GetPalette()};
  StaticShadows shadows;
  LookupTextures textures{WorldLight::GetPalette()};
  PointLighting pointLights;
  FrameUniforms uniforms{};
  uint32_t staticVersion = 0;  // grows whenever static geometry looks different
};

Atmosphere s_atmosphere;
bool s_hasAtmosphere = false;

// A rebuild destroys the old object, so do not keep references to it or to its models across a
// change of backend. The new one starts with zeroed uniforms and version 0.
Lighting& lighting() {
  static std::unique_ptr<Lighting> s_lighting;
  if (!s_lighting || !s_lighting->textures.IsValid()) s_lighting = std::make_unique<Lighting>();
  return *s_lighting;
}

}  // namespace

void WorldLight::SetAtmosphere(const Atmosphere& atmosphere) {
  s_atmosphere = atmosphere;
  s_hasAtmosphere = true;
}

// Falls back to "Summer" until an atmosphere has been set.
const Atmosphere& WorldLight::GetAtmosphere() {
  if (!s_hasAtmosphere) SetAtmosphere(Atmosphere::Find("Summer"));
  return s_atmosphere;
}

const Palette& WorldLight::GetPalette() {
  static const Palette s_palette = [] {
    Palette palette;
    palette.Load(Resources::GetFolder() + "/World.palette");
    return palette;
  }();
  return s_palette;
}

ModelRenderPass& WorldLight::GetModels() { return lighting().models; }

void WorldLight::SetGroundTextures(Graphics::Id map, Graphics::Id baked) {
  Graphics::Get().SetGlobalTexture("_GroundMap", map);
  Graphics::Get().SetGlobalTexture("_BakedGround", baked);
}

void WorldLight::BeginFrame() {
  Lighting& state = lighting();
  state.uniforms.SetAtmosphere(GetAtmosphere(), GetPalette());
  // Must precede the shadow update, which reads the list of changes.
  state.models.FindChanges();
  // Uploaded before the shadows are drawn, so that caster shaders see this frame's values. The
  // matrix assigned below reaches the shaders with the next upload, in Aim.
  state.uniforms.Upload();
  if (state.shadows.Update(state.models, GetAtmosphere().GetSunDirection())) state.staticVersion++;
  state.uniforms.toShadowMap = state.shadows.GetView();
}

void WorldLight::Aim(const Camera& camera, const Matrix4& viewProjection) {
  Lighting& state = lighting();
  state.uniforms.SetCamera(camera, viewProjection);
  // Compositing cameras would select other lights and force the light map to be baked twice a frame.
  if (camera.SeesLayer(kWorldLayer)) {
    const Vector3 focus = camera.GetObject().GetPosition() + camera.GetObject().GetForward() * kFocusDistance;
    state.pointLights.SelectLights(focus, GetAtmosphere().night, state.uniforms);
  }
  state.uniforms.Upload();
  if (state.pointLights.UpdateLightMap()) state.staticVersion++;
}

// The view of the camera last passed to Aim, without jitter.
Frustum WorldLight::GetLastView() { return Frustum(lighting().uniforms.viewProjection); }

// Works on a copy, so the shift lasts only until the next upload and leaves GetLastView and the
// cache key alone.
void WorldLight::JitterProjection(Vector2 pixels) {
  FrameUniforms uniforms = lighting().uniforms;
  // Clip space is 2 units wide and viewport.xy holds 1 / size: half a pixel at a width of 1000 is
  // .001. The translation is multiplied by w, so the shift is the same at every depth.
  const Vector3 offset(2.f * pixels * Vector2(uniforms.viewport), 0);
  uniforms.viewProjection = placement(offset, Quaternion(1, 0, 0, 0)) * uniforms.viewProjection;
  uniforms.Upload();
}

std::string WorldLight::GetStaticCacheKey() {
  const Lighting& state = lighting();
  FrameUniforms uniforms = state.uniforms;
  uniforms.air.x = 0;  // the time must not invalidate the cache
  // Compares the uniforms byte by byte: a change in any other field, such as the camera's matrix,
  // gives a new key.
  std::string key(reinterpret_cast<const char*>(&uniforms), sizeof uniforms);
  key.append(reinterpret_cast<const char*>(&state.staticVersion), sizeof state.staticVersion);
  return key.append(state.models.GetStaticCacheKey());
}

void WorldLight::InvalidateStatic() { lighting().staticVersion++; }

Vector3 WorldLight::GetShade() {
  const Atmosphere& mood = GetAtmosphere();
  // The share of light left where the sun is blocked. The root turns it into a factor for display
  // colours, the reverse of squaring: sky .25 and sun .75 overhead give .5. The sum must not be 0.
  return glm::sqrt(mood.sky / (mood.sun * mood.GetSunDirection().y + mood.sky));
}

float WorldLight::GetGlowStrength() {
  const Atmosphere& mood = GetAtmosphere();
  // The factor on mood.glow runs from .225 by day to .5 at full night.
  return mood.glow * lerp(.45f, 1, mood.night) * .5f;
}
