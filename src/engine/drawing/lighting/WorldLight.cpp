#include "engine/drawing/lighting/WorldLight.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/Clock.h"
#include "engine/base/Noise.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Roster.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/Lamp.h"
#include "engine/drawing/lighting/SunMap.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/files/Resources.h"
#include "engine/ground/Colliders.h"
#include "engine/ground/LandFile.h"

namespace {

constexpr int kSunMapSide = 2048, kLampMapSide = 256, kNoiseSide = 256;
constexpr float kDeepestCorner = .26f;  // share of the sky's light that reaches it
constexpr int kWorldLayer = 0;
constexpr float kLampsByDay = .14f;
constexpr float kDusk = .2f;  // night, from which on more lamps than one are lit
constexpr size_t kMostGroundLamps = 24;
constexpr float kLightSteps = 64;    // light that fades slowly changes in so many steps, and stands still between them
constexpr float kLampsCountAt = 38;  // distance from the eye to the middle of what is looked at
constexpr size_t kMostChanges = 12;  // to the shadow map in a frame; after more it is drawn as a whole
constexpr int kQuiet = 4, kLongestWait = 40;  // frames
constexpr GroundArea kLand{LandFile::kCorner, LandFile::kCorner + LandFile::kSide};

// The block "Frame" of world.glsl.
struct Frame {
  Matrix4 toPicture, toSunMap;
  Vector4 eye, sun, sunLight, skyLight, groundLight, hazeColour, haze, air, tone, look, picture, mapArea, sheetArea;
  Vector4 lampPlace[4], lampLight[4], ground[12], sea[5];
};

struct World {
  World();

  const Palette& palette = WorldLight::GetPalette();
  std::unique_ptr<ModelPainter> models;
  std::unique_ptr<SunMap> sunMap;
  GraphicsThing noise, colours, lampMap, toLampMap;
  Frame frame{};
  Vector3 towardsSun{0};                                               // of the shadow map
  size_t passes = 0;                                                   // that were there when it was drawn
  std::vector<Vector4> groundLamps{kMostGroundLamps * 2, Vector4(0)};  // as lamps.frag.glsl reads them
  std::optional<std::vector<Vector4>> paintedLamps;
  int waits = 0, quiet = 0;  // frames until the shadow map is drawn as a whole; frames without many changes
  uint32_t stillChanges = 0;
};

Atmosphere s_atmosphere;
bool s_hasAtmosphere = false;

// Made anew when the machine was exchanged.
World& world() {
  static std::unique_ptr<World> theWorld;
  if (!theWorld || !theWorld->noise) theWorld = std::make_unique<World>();
  return *theWorld;
}

// Four channels of soft noise that tile, spread evenly from 0 to 1.
std::vector<uint8_t> makeNoise(int side) {
  std::vector<uint8_t> texels(size_t(side * side * 4));
  std::vector<float> values(size_t(side * side));
  for (uint32_t channel = 0; channel < 4; channel++) {
    std::fill(values.begin(), values.end(), 0.f);
    for (uint32_t octave = 0; octave < 5; octave++) {
      const uint32_t cells = 4u << octave;
      const float strength = std::pow(.55f, float(octave));
      const auto at = [&](uint32_t x, uint32_t y) {
        return float(scatterBits(x % cells * 7919u + y % cells * 104729u + octave * 31 + channel * 977) >> 8) /
               16777216.f;
      };
      for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
          const float u = float(x) / float(side) * float(cells), v = float(y) / float(side) * float(cells);
          const auto a = uint32_t(u), b = uint32_t(v);
          const float s = smoothStep(0, 1, u - float(a)), t = smoothStep(0, 1, v - float(b));
          values[size_t(y * side + x)] +=
              strength * lerp(lerp(at(a, b), at(a + 1, b), s), lerp(at(a, b + 1), at(a + 1, b + 1), s), t);
        }
    }
    std::vector<float> sorted = values;
    std::sort(sorted.begin(), sorted.end());
    const size_t rim = sorted.size() / 110;
    const float low = sorted[rim], high = sorted[sorted.size() - rim];
    for (size_t i = 0; i < values.size(); i++)
      texels[i * 4 + channel] = uint8_t(clamp01((values[i] - low) / (high - low)) * 255);
  }
  return texels;
}

World::World() {
  Graphics& graphics = Graphics::Get();
  models = std::make_unique<ModelPainter>(palette);
  sunMap = std::make_unique<SunMap>(kSunMapSide);

  noise = {Graphics::eTexture,
           graphics.MakeTexture({.width = kNoiseSide, .height = kNoiseSide, .levels = 9, .repeats = true})};
  graphics.FillTexture(noise.Get(), 0, {0, 0, kNoiseSide, kNoiseSide}, makeNoise(kNoiseSide).data());
  graphics.MakeLevels(noise.Get());

  std::vector<uint8_t> texels;
  for (int season = 0; season < Palette::kSeasons; season++)
    for (int i = 0; i < palette.Count(); i++) {
      const Colour& colour = palette.Get(season, i);
      for (const float part : {colour.r, colour.g, colour.b, colour.a})
        texels.push_back(uint8_t(clamp01(part) * 255 + .5f));
    }
  const int width = std::max(palette.Count(), 1);
  colours = {Graphics::eTexture,
             graphics.MakeTexture({.width = width, .height = Palette::kSeasons, .isSmooth = false})};
  if (!texels.empty()) graphics.FillTexture(colours.Get(), 0, {0, 0, width, Palette::kSeasons}, texels.data());

  lampMap = {Graphics::eTexture, graphics.MakeTexture({.width = kLampMapSide, .height = kLampMapSide})};
  toLampMap = {
      Graphics::eTarget,
      graphics.MakeTarget({.width = kLampMapSide, .height = kLampMapSide, .colour = lampMap.Get(), .hasDepth = false})};
  graphics.ShareTexture("_Noise", noise.Get());
  graphics.ShareTexture("_Palette", colours.Get());
  graphics.ShareTexture("_LampMap", lampMap.Get());
  graphics.ShareTexture("_SunMap", sunMap->GetTexture());
}

Vector3 linear(Vector3 colour) { return colour * colour; }

// ---- the frame's block ----

void tellAtmosphere(World& w) {
  const Atmosphere& mood = WorldLight::GetAtmosphere();
  Frame& frame = w.frame;
  const auto& suns = Roster<SunLight>::All();
  const auto sun = std::find_if(suns.begin(), suns.end(), [](SunLight* s) { return s->IsActive(); });
  const float strength = sun == suns.end() ? 1 : std::round((*sun)->m_Intensity * kLightSteps) / kLightSteps;

  frame.sun = Vector4(mood.GetSunDirection(), 0);
  frame.sunLight = Vector4(mood.sun * strength, 0);
  frame.skyLight = Vector4(mood.sky, 0);
  frame.groundLight = Vector4(mood.ground, 0);
  frame.hazeColour = Vector4(linear(mood.haze), 0);
  frame.haze = {mood.hazeStart, 1 / mood.hazeRange, mood.mostHaze, kDeepestCorner};
  frame.air = {float(Clock::GetRealTime()), mood.snow, mood.wet, 0};
  frame.tone = {mood.wind, mood.exposure, mood.saturation, mood.night};
  frame.look = {float(mood.season), mood.contrast, mood.vignette, .75f * (frame.sun.y + .12f) / 1.12f};
  frame.mapArea = {GroundMap::kOrigin, GroundMap::kOrigin, 1 / GroundMap::kSize, 0};
  frame.sheetArea = {LandFile::kCorner.x, LandFile::kCorner.y, 1 / LandFile::kSide, 0};

  static constexpr const char* kGround[] = {"grass", "grassl",  "grassd", "path", "pathd", "sand",
                                            "sandd", "sandwet", "snow",   "foam", "stream"};
  for (size_t i = 0; i < std::size(kGround); i++)
    if (const int colour = w.palette.Find(kGround[i]); colour >= 0) {
      const Colour& c = w.palette.Get(mood.season, colour);
      frame.ground[i] = Vector4(c.r, c.g, c.b, 0);
    }
  for (int i = 0; i < 4; i++) frame.sea[i] = Vector4(linear(mood.sea[i]), 0);
  frame.sea[4] = {mood.waves, mood.crests, mood.glints, 0};
}

float heightAboveGround(Vector3 place) {
  float ground = -1e9f;
  for (const Collider::Hit& hit : RayCasts::Below(place.x, place.z, place.y)) ground = std::max(ground, hit.point.y);
  return ground < -1e8f ? 1 : place.y - ground;
}

// The lamps nearest to what is looked at count, by day only the first, and weakly. Four light things, more the ground.
void tellLamps(World& w, Vector3 middle) {
  const float night = WorldLight::GetAtmosphere().night;
  const float strength = std::round(lerp(kLampsByDay, 1, night) * kLightSteps) / kLightSteps;
  std::vector<const Lamp*> lamps;
  std::ranges::copy_if(Roster<Lamp>::All(), std::back_inserter(lamps), &Lamp::IsActive);
  std::ranges::stable_sort(lamps, {}, [&](const Lamp* lamp) {
    return distance(lamp->GetObject().GetPosition(), middle) - lamp->m_Radius * 2;
  });
  lamps.resize(std::min(lamps.size(), night > kDusk ? kMostGroundLamps : 1));
  for (size_t i = 0; i < 4; i++) {
    const bool isLit = i < lamps.size();
    w.frame.lampPlace[i] = isLit ? Vector4(lamps[i]->GetObject().GetPosition(), lamps[i]->m_Radius) : Vector4(0);
    w.frame.lampLight[i] = isLit ? Vector4(lamps[i]->m_Light * strength, 0) : Vector4(0);
  }

  std::ranges::sort(lamps);  // an order that does not change with the view
  w.groundLamps.clear();
  for (const Lamp* lamp : lamps) {
    const Vector3 place = lamp->GetObject().GetPosition();
    w.groundLamps.emplace_back(place.x, heightAboveGround(place), place.z, lamp->m_Radius);
    w.groundLamps.emplace_back(lamp->m_Light * strength, 0);
  }
  w.groundLamps.resize(kMostGroundLamps * 2, Vector4(0));
}

void sendFrame(const World& w) { Graphics::Get().ShareFrame(&w.frame, sizeof w.frame); }

// ---- shadows and lamps ----

// A few changes show at once. When many things come or go, as while a world is loaded, their shadows wait until it is
// quiet.
void updateSunMap(World& w) {
  const Vector3 towardsSun = WorldLight::GetAtmosphere().GetSunDirection();
  const size_t passes = Drawing::GetPasses().size();
  const auto& changes = w.models->GetChanges();
  if (changes.size() > kMostChanges) {
    if (!w.waits) w.waits = kLongestWait;
    w.quiet = 0;
  } else if (w.waits) {
    w.quiet++;
  }
  const bool isOver = w.waits && (--w.waits == 0 || w.quiet > kQuiet);
  if (towardsSun != w.towardsSun || passes != w.passes || isOver) {
    w.towardsSun = towardsSun;
    w.passes = passes;
    w.waits = 0;
    w.sunMap->Aim(towardsSun, kLand, kSunMapSide);
    w.sunMap->Draw(*w.models, kLand);
    w.stillChanges++;
  } else if (!w.waits) {
    for (const GroundArea& area : changes) w.sunMap->Draw(*w.models, area);
  }
  w.frame.toSunMap = w.sunMap->GetView();
}

void paintLamps(World& w) {
  if (w.groundLamps == w.paintedLamps) return;
  w.paintedLamps = w.groundLamps;
  w.stillChanges++;
  const Graphics::Value lamps("_Lamps", &w.groundLamps[0].x, int(w.groundLamps.size()) * 4);
  static const Shader& shader = Shaders::Find("World/LampMap");
  Graphics::Get().SetTarget(w.toLampMap.Get(), {0, 0, kLampMapSide, kLampMapSide});
  countedDraw({.program = shader.GetProgram(), .count = 3, .state = shader.GetState(), .values = {&lamps, 1}});
}

}  // namespace

void WorldLight::SetAtmosphere(const Atmosphere& atmosphere) {
  s_atmosphere = atmosphere;
  s_hasAtmosphere = true;
}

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
ModelPainter& WorldLight::GetModels() { return *world().models; }

void WorldLight::ShareGround(Graphics::Id map, Graphics::Id sheet) {
  Graphics::Get().ShareTexture("_GroundMap", map);
  Graphics::Get().ShareTexture("_GroundSheet", sheet);
}

void WorldLight::BeginFrame() {
  World& w = world();
  tellAtmosphere(w);
  w.models->FindChanges();
  sendFrame(w);
  updateSunMap(w);
}

void WorldLight::Aim(const Camera& camera, const Matrix4& toPicture) {
  World& w = world();
  const Vector3 eye = camera.GetObject().GetPosition();
  const auto width = float(camera.GetPixelWidth()), height = float(camera.GetPixelHeight());
  w.frame.toPicture = toPicture;
  w.frame.eye = Vector4(eye, 1);
  w.frame.picture = {1 / width, 1 / height, width / height, 0};
  // Cameras that only compose the picture would choose other lamps, and their map would be painted by turns.
  if (camera.SeesLayer(kWorldLayer)) tellLamps(w, eye + camera.GetObject().GetForward() * kLampsCountAt);
  sendFrame(w);
  paintLamps(w);
}

Frustum WorldLight::GetLastView() { return Frustum(world().frame.toPicture); }

void WorldLight::ShiftPicture(Vector2 pixels) {
  Frame frame = world().frame;
  frame.toPicture =
      placement(Vector3(2.f * pixels * Vector2(frame.picture), 0), Quaternion(1, 0, 0, 0)) * frame.toPicture;
  Graphics::Get().ShareFrame(&frame, sizeof frame);
}

std::string WorldLight::DescribeStill() {
  World& w = world();
  Frame frame = w.frame;
  frame.air.x = 0;  // time goes on
  std::string text(reinterpret_cast<const char*>(&frame), sizeof frame);
  text.append(reinterpret_cast<const char*>(&w.stillChanges), sizeof w.stillChanges);
  return text.append(w.models->DescribeStill());
}

void WorldLight::TouchStill() { world().stillChanges++; }

Vector3 WorldLight::GetShade() {
  const Atmosphere& mood = GetAtmosphere();
  return glm::sqrt(mood.sky / (mood.sun * mood.GetSunDirection().y + mood.sky));
}

float WorldLight::GetGlowStrength() {
  const Atmosphere& mood = GetAtmosphere();
  return mood.glow * lerp(.45f, 1, mood.night) * .5f;
}
