/*
 * Runs one particle emitter, from its JSON definition to the sprites it submits. Update first ages
 * and moves the living particles, then turns the elapsed time into new ones, and Render later
 * draws the result without changing the particles. An emitter that does not loop has to be started
 * with Trigger, whose delay and lifetime are counted down by MayEmit. Settings are read afresh in
 * each update, but the values drawn for a particle at its birth stay with it.
 */
#include "Kiv/SVG/particles/Kiv2dParticleEmitter.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/formats/JsonUtils.h"
#include "Kiv/SVG/particles/Kiv2dParticleSystem.h"
#include "core/framework/PlatformUtils.h"
#include "engine/base/Random.h"

namespace {

// Visits each setting with its key, in the order of the definition files.
template <class Settings, class Visit>
void forEachSetting(Settings& s, const Visit& visit) {
// The member name doubles as the JSON key, so renaming a member changes the file format. The
// template takes const settings for writing and mutable ones for reading, which keeps both on the
// same list.
#define SETTING(name) visit(#name, s.name)
  SETTING(m_UVAnimationEnabled);
  SETTING(m_UVAnimationSpreadFramesOverLife);
  SETTING(m_UVAnimationNumFramesX);
  SETTING(m_UVAnimationNumFramesY);
  SETTING(m_UVAnimationFrameRate);
  SETTING(m_EulerRotationMin);
  SETTING(m_EulerRotationMax);
  SETTING(m_EulerRotationSpeedMin);
  SETTING(m_EulerRotationSpeedMax);
  SETTING(m_EulerRotationAccelerationMin);
  SETTING(m_EulerRotationAccelerationMax);
  SETTING(m_AccelerationMin);
  SETTING(m_AccelerationMax);
  SETTING(m_EmissionEnabled);
  SETTING(m_Position);
  SETTING(m_EmitterShape);
  SETTING(m_EmitterRadius);
  SETTING(m_EmitterBoxTL);
  SETTING(m_EmitterBoxBR);
  SETTING(m_EmissionRate);
  SETTING(m_MaxParticles);
  SETTING(m_MinStartDirX);
  SETTING(m_MaxStartDirX);
  SETTING(m_MinStartDirY);
  SETTING(m_MaxStartDirY);
  SETTING(m_MinStartSpeed);
  SETTING(m_MaxStartSpeed);
  SETTING(m_MaxSpeed);
  SETTING(m_MaxEulerRotationSpeed);
  SETTING(m_Gravity);
  SETTING(m_MinStartSize);
  SETTING(m_MaxStartSize);
  SETTING(m_MinEndSize);
  SETTING(m_MaxEndSize);
  SETTING(m_EndSizeDifferentToStartSize);
  SETTING(m_MinParticleLifeTime);
  SETTING(m_MaxParticleLifeTime);
  SETTING(m_WorldSpaceParticles);
  SETTING(m_LoopingEmitter);
  SETTING(m_EmitterLifeTime);
  SETTING(m_EmitterStartDelay);
  SETTING(m_TexturePath);
  SETTING(m_useRawTexturePath);
#undef SETTING
}

// These overloads are preferred to the template below for types that need a conversion; other
// settings are passed to Json directly.
Json toJson(Vector2 value) { return JsonUtils::VectorToJson(value); }
Json toJson(Kiv2dParticleEmitter::EmitterShape value) { return Json(int(value)); }
template <class T>
Json toJson(const T& value) {
  return Json(value);
}

// The numeric and text readers hand over the present value as the fallback.
void read(const Json& json, bool& value) { value = json.AsBool(value); }
void read(const Json& json, int& value) { value = json.AsInt(value); }
void read(const Json& json, float& value) { value = json.AsFloat(value); }
void read(const Json& json, std::string& value) { value = json.AsText(value); }
void read(const Json& json, Vector2& value) { value = JsonUtils::VectorFromJson(json); }
void read(const Json& json, Kiv2dParticleEmitter::EmitterShape& value) {
  // Limits the number to the range of the shapes before the cast, so 7 in a file becomes 4.
  value = Kiv2dParticleEmitter::EmitterShape(std::clamp(json.AsInt(value), 0, 4));
}

template <class T>
void readBoth(const Json& json, T& low, T& high) {
  // Without the key both limits stay as they are. With it they become equal, which leaves no
  // random spread.
  if (json.IsMissing()) return;
  read(json, low);
  high = low;
}

// Draws each axis on its own, so the result can lie anywhere in the rectangle between the two
// points.
Vector2 randomBetween(Vector2 from, Vector2 to) { return {Random::Range(from.x, to.x), Random::Range(from.y, to.y)}; }
Vector2 randomDirection() { return normalised(randomBetween(Vector2(-1), Vector2(1))); }
// Uses one factor for both axes, which keeps sizes in proportion: halfway between (1, 2) and (3,
// 6) lies (2, 4).
Vector2 randomOnLine(Vector2 from, Vector2 to) { return lerp(from, to, Random::Range(0.f, 1.f)); }

}  // namespace

Colour Kiv2dParticleGradient::GetCurrentColour(float timeRatio) const {
  if (m_ColourFrames.empty()) return {};
  // Spreads the frames evenly over the life. With three frames a ratio of 0.75 gives position 1.5,
  // halfway between frames 1 and 2. At ratio 1 the position is 2, and the limit on the second
  // index keeps it at the last frame. The empty case must return earlier, because size() - 1 would
  // wrap around.
  const float position = clamp01(timeRatio) * float(m_ColourFrames.size() - 1);
  const size_t from = size_t(position), to = std::min(from + 1, m_ColourFrames.size() - 1);
  return lerp(m_ColourFrames[from], m_ColourFrames[to], position - float(from));
}

Kiv2dParticleEmitter::Kiv2dParticleEmitter(const Kiv2dParticleEmitter& source)
    : Kiv2dParticleSettings(source), m_SpriteTemplate(source.m_SpriteTemplate) {
  // The settings and the texture are copied, while particles and timers start empty. A copy of a
  // running emitter that does not loop therefore needs its own Trigger.
  ApplyConstraints();
}

// ---- definition ----

void Kiv2dParticleEmitter::ApplyConstraints() {
  // Only upper limits are applied. Code that changes these two settings directly has to call this
  // again to stay within the caps.
  m_MaxParticles = std::min(m_MaxParticles, Kiv2dParticleSystem::PARTICLE_CAP_PER_EMITTER);
  m_EmissionRate = std::min(m_EmissionRate, Kiv2dParticleSystem::MAX_PARTICLE_EMISSION_RATE);
}

Json Kiv2dParticleEmitter::Serialize() const {
  Json json = Json::Object();
  forEachSetting(*this, [&](const char* name, const auto& value) { json.Set(name, toJson(value)); });
  // The gradient is a list of colours and not part of forEachSetting, so it is written and read
  // separately.
  json.Set("ColourGradient", JsonUtils::ColourListToJson(m_Gradient.m_ColourFrames));
  return json;
}

void Kiv2dParticleEmitter::Deserialise(const Json& json) {
  // Older files have a single value in place of a minimum and a maximum.
  readBoth(json["m_EulerRotation"], m_EulerRotationMin, m_EulerRotationMax);
  // The single values are read before the settings below, so a file that also has the separate
  // limits ends up with those.
  readBoth(json["m_EulerRotationSpeed"], m_EulerRotationSpeedMin, m_EulerRotationSpeedMax);
  readBoth(json["m_EulerRotationAcceleration"], m_EulerRotationAccelerationMin, m_EulerRotationAccelerationMax);
  readBoth(json["m_Acceleration"], m_AccelerationMin, m_AccelerationMax);
  // Unlike the other settings, the colours are not kept when the file has none; the gradient is
  // then empty.
  m_Gradient.m_ColourFrames.clear();
  // The older start and end colours become a gradient of up to two frames, which a
  // "ColourGradient" in the same file replaces.
  for (const char* name : {"m_RGBColourStart", "m_RGBColourEnd"})
    if (json.Has(name)) m_Gradient.m_ColourFrames.push_back(JsonUtils::ColourFromJson(json[name]));
  if (json.Has("ColourGradient")) m_Gradient.m_ColourFrames = JsonUtils::ColourListFromJson(json["ColourGradient"]);

  forEachSetting(*this, [&](const char* name, auto& value) {
    if (json.Has(name)) read(json[name], value);
  });
  // Passes a copy, because SetTexture writes to m_TexturePath while it still uses its argument.
  SetTexture(std::string(m_TexturePath), m_useRawTexturePath);
  ApplyConstraints();
}

void Kiv2dParticleEmitter::SetTexture(const std::string& texturePath, bool useRawPath) {
  // Both members are set before the search, so they hold the requested path even if no texture is
  // found.
  m_TexturePath = texturePath;
  m_useRawTexturePath = useRawPath;
  if (useRawPath) {
    const auto texture = PlatformUtils::LoadTexture(texturePath, true);
    // A texture that loads is wrapped as it is; otherwise the loose texture loader gets a try with
    // the same path.
    const auto mapping =
        texture ? TexturePageLoader::WrapTexture(texture) : TexturePageLoader::LoadLooseTexture(texturePath);
    if (mapping) SetTexture(*mapping);
    return;
  }
  const std::string name(imageNameOf(texturePath));
  // The pages may not be there, in which case the image is looked up as a single file. That second
  // call takes the raw branch, so it cannot recurse further, and it replaces the stored path and
  // flag, which Serialize then writes.
  const TexturePageLoader* pages = SVGHost::Get().texturePages.Get();
  if (const auto mapping = pages ? pages->GetTextureMapping(name) : nullptr)
    SetTexture(*mapping);
  else
    SetTexture("SVG/PNG/" + name, true);
}

void Kiv2dParticleEmitter::SetTexture(const TexturePageLoader::TextureMapping& mapping) {
  // The range holds a corner in x and y and a size in z and w: (0.25, 0.5, 0.25, 0.25) covers
  // (0.25, 0.5) to (0.5, 0.75).
  const Vector2 low(mapping.m_UVRange), size(mapping.m_UVRange.z, mapping.m_UVRange.w);
  SetTexture(mapping.m_TexturePageRef->m_Material, low, low + size);
}

void Kiv2dParticleEmitter::SetTexture(std::shared_ptr<Material> material, Vector2 uvMin, Vector2 uvMax) {
  m_SpriteTemplate.SetMaterial(std::move(material));
  m_SpriteTemplate.SetTextureUV(uvMin, uvMax);
}

// ---- life ----

void Kiv2dParticleEmitter::Trigger() {
  // A looping emitter emits without these clocks. For others, particles that are still alive stay
  // and only the clocks start again.
  if (m_LoopingEmitter) return;
  m_EmissionTimer = 0;
  m_EmitterLifeTimeLeft = m_EmitterLifeTime;
  m_EmitterDelayLeft = m_EmitterStartDelay;
}

void Kiv2dParticleEmitter::Clear() {
  m_ActiveParticles.clear();
  // A looping emitter does not depend on these clocks and goes on emitting at the next Update.
  m_EmissionTimer = m_EmitterLifeTimeLeft = m_EmitterDelayLeft = 0;
}

bool Kiv2dParticleEmitter::IsActive() const {
  // The lifetime is already set while the start delay runs, so a waiting emitter counts as one
  // that may emit.
  const bool mayEmit = m_LoopingEmitter || m_EmitterLifeTimeLeft > 0;
  return m_EmissionEnabled && (mayEmit || !m_ActiveParticles.empty());
}

void Kiv2dParticleEmitter::Update(float deltaTime, Vector2 rootOffset) {
  // Moving comes first, so particles born in this update are not aged or moved until the next one.
  MoveParticles(deltaTime);
  // Has to be called before the emission checks, because it also counts the clocks down. They run
  // on while emission is switched off.
  if (!MayEmit(deltaTime)) return;
  // A rate of 0 would divide by zero, and an infinite one would give an interval of 0, with which
  // the loop below would not end.
  if (!m_EmissionEnabled || m_EmissionRate <= 0 || !std::isfinite(m_EmissionRate)) {
    m_EmissionTimer = 0;
    return;
  }
  const float interval = 1 / m_EmissionRate;
  // Time that does not fill an interval is kept for the next update. At 10 particles a second, a
  // step of 0.25 emits two and leaves 0.05.
  for (m_EmissionTimer += deltaTime; m_EmissionTimer >= interval; m_EmissionTimer -= interval) {
    if (GetNumActiveParticles() >= m_MaxParticles) {
      // Drops the whole intervals but keeps the fraction. Otherwise the time would pile up at the
      // limit and come out as a burst once particles die.
      m_EmissionTimer = std::fmod(m_EmissionTimer, interval);  // any remaining particles would exceed the limit
      return;
    }
    EmitParticle(rootOffset);
  }
}

void Kiv2dParticleEmitter::MoveParticles(float deltaTime) {
  for (Kiv2dParticle& p : m_ActiveParticles) p.m_LifeTimeLeft -= deltaTime;
  // A particle with exactly 0 seconds left survives this update and is drawn once more at the end
  // of its life.
  std::erase_if(m_ActiveParticles, [](const Kiv2dParticle& p) { return p.m_LifeTimeLeft < 0; });
  // The spin limit is made positive because clamp needs its lower bound to be no greater than its
  // upper one.
  const float fastest = m_MaxSpeed, fastestSpin = std::fabs(m_MaxEulerRotationSpeed);
  for (Kiv2dParticle& p : m_ActiveParticles) {
    p.m_Velocity += p.m_Acceleration * deltaTime;
    // Compares squares to save a root. A velocity of zero does not pass the test, so it is not
    // normalised here.
    if (glm::dot(p.m_Velocity, p.m_Velocity) > fastest * fastest) p.m_Velocity = normalised(p.m_Velocity) * fastest;
    p.m_Position += p.m_Velocity * deltaTime;
    // The spin limit applies only to particles with a spin acceleration. Others keep the speed
    // they were born with, even above the limit.
    if (p.m_EulerRotationAcceleration != 0)
      p.m_EulerRotationSpeed =
          std::clamp(p.m_EulerRotationSpeed + p.m_EulerRotationAcceleration * deltaTime, -fastestSpin, fastestSpin);
    p.m_EulerRotation += p.m_EulerRotationSpeed * deltaTime;
    // With 0.5 of 2 seconds left the ratio is 0.75. A particle born with no lifetime counts as
    // used up, which avoids a division by zero.
    p.m_RatioUsed = p.m_StartLifeTime > 0 ? clamp01(1 - p.m_LifeTimeLeft / p.m_StartLifeTime) : 1;
  }
}

bool Kiv2dParticleEmitter::MayEmit(float deltaTime) {
  if (m_LoopingEmitter) return true;
  // Only one clock runs per step, and time left over from the delay is not taken from the
  // lifetime. With a delay of 0.1 and a step of 0.25 the delay reaches 0, emission starts in this
  // same update and the lifetime is still full.
  float& clock = m_EmitterDelayLeft > 0 ? m_EmitterDelayLeft : m_EmitterLifeTimeLeft;
  clock = std::max(clock - deltaTime, 0.f);
  return m_EmitterDelayLeft <= 0 && m_EmitterLifeTimeLeft > 0;
}

Vector2 Kiv2dParticleEmitter::GetStartPosition() const {
  const float radius = m_EmitterRadius;
  switch (m_EmitterShape) {
    case POINT:
      return Vector2(0);
    case RADIUS: {
      // Drawn in a statement of its own, because the order in which the operands of a product are
      // evaluated is not fixed and the random numbers could swap roles.
      const Vector2 direction = randomDirection();
      return direction * Random::Range(0.f, radius);
    }
    case DONUT:
      return randomDirection() * radius;
    case BOX:
      return randomBetween(m_EmitterBoxTL, m_EmitterBoxBR);
    case BOX_OUTLINE: {
      // Picks a random point in the box and moves it to one of the four edges.
      Vector2 place = randomBetween(m_EmitterBoxTL, m_EmitterBoxBR);
      // The remainder picks the corner and the quotient the axis: edge 3 takes y from
      // m_EmitterBoxBR, edge 0 takes x from m_EmitterBoxTL. The other coordinate stays random, and
      // the radius spreads the points to both sides of the edge.
      const int edge = Random::Range(0, 4);
      const Vector2 corner = edge % 2 ? m_EmitterBoxBR : m_EmitterBoxTL;
      const int axis = edge / 2;
      place[axis] = corner[axis] + Random::Range(-radius, radius);
      return place;
    }
  }
  return Vector2(0);
}

void Kiv2dParticleEmitter::EmitParticle(Vector2 rootOffset) {
  // Update checks the limit as well, but this method is public and can be called without it.
  if (GetNumActiveParticles() >= m_MaxParticles) return;
  Kiv2dParticle p{};
  p.m_Position = GetStartPosition();
  // Such a particle gets the emitter's place once, at birth, and does not follow it afterwards.
  // Render leaves the place out for these, so both must test the same setting.
  if (m_WorldSpaceParticles) p.m_Position += m_Position + rootOffset;
  p.m_Velocity = normalised(randomBetween({m_MinStartDirX, m_MinStartDirY}, {m_MaxStartDirX, m_MaxStartDirY}));
  p.m_Velocity *= Random::Range(m_MinStartSpeed, m_MaxStartSpeed);
  // Gravity is added into the acceleration at birth, so a later change affects new particles only.
  p.m_Acceleration = randomBetween(m_AccelerationMin, m_AccelerationMax) + m_Gravity;
  p.m_StartSize = randomOnLine(m_MinStartSize, m_MaxStartSize);
  p.m_EndSize = m_EndSizeDifferentToStartSize ? randomOnLine(m_MinEndSize, m_MaxEndSize) : p.m_StartSize;
  p.m_EulerRotation = Random::Range(m_EulerRotationMin, m_EulerRotationMax);
  p.m_EulerRotationSpeed = Random::Range(m_EulerRotationSpeedMin, m_EulerRotationSpeedMax);
  p.m_EulerRotationAcceleration = Random::Range(m_EulerRotationAccelerationMin, m_EulerRotationAccelerationMax);
  // Both fields share one draw, so the age is 0 at birth.
  p.m_StartLifeTime = p.m_LifeTimeLeft = Random::Range(m_MinParticleLifeTime, m_MaxParticleLifeTime);
  m_ActiveParticles.push_back(p);
}

// ---- drawing ----

std::array<Vector2, 2> Kiv2dParticleEmitter::GetUVFrame(const Kiv2dParticle& particle) const {
  // At least one frame in each direction, as the counts are used as divisors below.
  const Vector2 grid(std::max(m_UVAnimationNumFramesX, 1), std::max(m_UVAnimationNumFramesY, 1));
  const float frames = grid.x * grid.y, age = particle.m_StartLifeTime - particle.m_LifeTimeLeft;
  // With 8 frames, a ratio of 0.75 gives 5.25 and so frame 5. Without spreading, an age of 1.3
  // seconds at 10 frames a second gives 13, which wraps round to frame 5 as well.
  const float frame = m_UVAnimationSpreadFramesOverLife
                          ? std::nearbyint((frames - 1) * particle.m_RatioUsed)
                          : std::trunc(std::fmod(age * std::max(m_UVAnimationFrameRate, 0.f), frames));
  // The first frame is at the upper left, while v grows upwards.
  const auto [low, high] = m_SpriteTemplate.m_texCoords;
  const Vector2 cell = (high - low) / grid;
  // In a grid of 4 by 2, frame 5 is in column 1 of the second row from the top, so y is 2 - 1 - 1
  // = 0, the lowest cell.
  const Vector2 corner = low + cell * Vector2(std::fmod(frame, grid.x), grid.y - 1 - std::floor(frame / grid.x));
  return {corner, corner + cell};
}

int Kiv2dParticleEmitter::Render(TRWSpriteRenderer& renderer, Vector2 rootOffset, float opacity, int capLeft) {
  const Vector2 base = m_WorldSpaceParticles ? Vector2(0) : m_Position + rootOffset;
  // Works on a copy, because GetUVFrame cuts each frame out of the template's full rectangle,
  // which must stay unchanged.
  TRWSpriteRenderer::Sprite sprite = m_SpriteTemplate;
  for (const Kiv2dParticle& particle : m_ActiveParticles) {
    // The limit is shared with the caller through the return value. When it runs out, the
    // particles born last are the ones left out.
    if (capLeft <= 0) break;
    const float ratio = particle.m_RatioUsed, angle = particle.m_EulerRotation * kDegrees;
    const Vector2 size = lerp(particle.m_StartSize, particle.m_EndSize, ratio);
    const Vector2 across = Vector2(std::cos(angle), std::sin(angle)) * size.x;
    const Vector2 down = Vector2(-std::sin(angle), std::cos(angle)) * size.y;
    const Vector2 centre = base + particle.m_Position;
    // Sizes are half extents, so they are added on both sides of the centre. With no rotation and
    // a size of (2, 1) the corners are (-2, -1), (2, -1), (-2, 1) and (2, 1) from it.
    sprite.m_verts = {centre - across - down, centre + across - down, centre - across + down, centre + across + down};
    if (m_UVAnimationEnabled) sprite.SetTextureUV(GetUVFrame(particle));
    // Multiplies only the alpha of the gradient's colour by the opacity.
    sprite.SetColor(m_Gradient.GetCurrentColour(ratio) * Colour{1, 1, 1, opacity});
    renderer.SubmitSprite(sprite);
    capLeft--;
  }
  // Keeps the default material that a sprite without a texture was given.
  m_SpriteTemplate.SetMaterial(std::move(sprite.m_material));
  // A negative limit passed in comes back as 0.
  return std::max(capLeft, 0);
}
