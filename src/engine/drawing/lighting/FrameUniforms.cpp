/*
 * Gathers the values that world shaders share into one block in memory and sends it to the
 * graphics backend. SetAtmosphere derives the light, haze and colour values, and SetCamera fills
 * in what depends on the view. Neither reaches the shaders until Upload copies the whole struct.
 */
#include "engine/drawing/lighting/FrameUniforms.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Palette.h"
#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/backends/Graphics.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/Atmosphere.h"
#include "engine/drawing/lighting/Lights.h"
#include "engine/ground/LandFile.h"

namespace {

constexpr float kMinAmbient = .26f;  // fraction of the sky light that reaches a fully occluded point
constexpr float kLightSteps = 64;

// Squaring approximates the conversion from display colour to linear light: .5 becomes .25.
Vector3 linear(Vector3 colour) { return colour * colour; }

}  // namespace

// Works in steps of 1/64: .14 * 64 = 8.96 rounds to 9, which gives .140625.
float quantiseLight(float intensity) { return std::round(intensity * kLightSteps) / kLightSteps; }

void FrameUniforms::SetAtmosphere(const Atmosphere& mood, const Palette& palette) {
  const auto& suns = ComponentRegistry<SunLight>::All();
  const auto light = std::find_if(suns.begin(), suns.end(), [](SunLight* s) { return s->IsActive(); });
  // The first active sun counts; without one the scale is 1.
  const float strength = light == suns.end() ? 1 : quantiseLight((*light)->m_Intensity);

  sun = Vector4(mood.GetSunDirection(), 0);
  sunLight = Vector4(mood.sun * strength, 0);
  skyLight = Vector4(mood.sky, 0);
  groundLight = Vector4(mood.ground, 0);
  hazeColour = Vector4(linear(mood.haze), 0);
  // The range is stored as a reciprocal, so mood.hazeRange must not be 0.
  haze = {mood.hazeStart, 1 / mood.hazeRange, mood.maxHaze, kMinAmbient};
  air = {float(Clock::GetRealTime()), mood.snow, mood.wet, 0};
  tone = {mood.wind, mood.exposure, mood.saturation, mood.night};
  // Reads `sun`, so it must follow the assignment above. The last value is .75 with the sun
  // overhead and 0 when sun.y is -.12.
  look = {float(mood.season), mood.contrast, mood.vignette, .75f * (sun.y + .12f) / 1.12f};
  mapArea = {GroundMap::kOrigin, GroundMap::kOrigin, 1 / GroundMap::kSize, 0};
  bakedGroundArea = {LandFile::kCorner.x, LandFile::kCorner.y, 1 / LandFile::kSide, 0};

  static constexpr const char* kGround[] = {"grass", "grassl",  "grassd", "path", "pathd", "sand",
                                            "sandd", "sandwet", "snow",   "foam", "stream"};
  // The position of a name in kGround is its index in `ground`. A name that the palette lacks
  // leaves its slot unchanged.
  for (size_t i = 0; i < std::size(kGround); i++)
    if (const int colour = palette.Find(kGround[i]); colour >= 0) {
      const Colour& c = palette.Get(mood.season, colour);
      ground[i] = Vector4(c.r, c.g, c.b, 0);
    }
  for (int i = 0; i < 4; i++) sea[i] = Vector4(linear(mood.sea[i]), 0);
  sea[4] = {mood.waves, mood.crests, mood.glints, 0};
}

void FrameUniforms::SetCamera(const Camera& camera, const Matrix4& cameraViewProjection) {
  const auto width = float(camera.GetPixelWidth()), height = float(camera.GetPixelHeight());
  viewProjection = cameraViewProjection;
  eye = Vector4(camera.GetObject().GetPosition(), 1);
  viewport = {1 / width, 1 / height, width / height, 0};
}

void FrameUniforms::Upload() const { Graphics::Get().SetFrameUniforms(this, sizeof *this); }
