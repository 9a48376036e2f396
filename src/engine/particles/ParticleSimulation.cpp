/*
 * Advances the particles of one effect in fixed steps and turns them into quads for drawing. A
 * step moves the live particles and drops expired ones, then spawns the splashes that landings
 * have queued, and lastly emits new particles if the effect's time is running. Positions are kept
 * in world space, so a particle does not follow its object once spawned. View-filling emitters
 * place and wrap their particles in the camera's frustum instead, and need a view. Drawing changes
 * no particle, so it can run for several cameras between two steps.
 */
#include "engine/particles/ParticleSimulation.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Noise.h"
#include "engine/base/Palette.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/navigation/Navigation.h"

namespace {

constexpr float kEdge = 1.1f;  // the extent of weather relative to the viewport
constexpr float kAboveGround = .03f;
constexpr float kGroundCheckHeight = 2;  // above this height, a particle does not query the ground again
constexpr float kThinnest = .6f;         // pixels; thinner ones become fainter instead
constexpr float kNearest = 1;            // units in front of the camera

// Particles have their own random generator, so that effects cannot change gameplay.
RandomSequence s_random;

float draw(const ParticleEmitter::Span& span) { return s_random.Between(span.from, span.to); }
Vector3 scatter() { return {s_random.SignedUnit(), s_random.SignedUnit(), s_random.SignedUnit()}; }

// Spreads the values evenly over the life: with three values, fraction .75 gives position 1.5,
// halfway between the second and the third. At fraction 1 the upper index would pass the end,
// hence the clamp. An empty list yields 1, which leaves a size unchanged.
float along(const std::vector<float>& values, float fraction) {
  if (values.empty()) return 1;
  const float at = fraction * float(values.size() - 1);
  const size_t i = size_t(at);
  return lerp(values[i], values[std::min(i + 1, values.size() - 1)], at - float(i));
}

// A negative palette index means a fixed colour. Palette colours are looked up each time a quad is
// built, so live particles follow a change of season; alpha still comes from the tint.
Colour resolve(const ParticleEmitter::Tint& tint) {
  if (tint.palette < 0) return tint.colour;
  Colour colour = WorldLight::GetPalette().Get(ParticleSurroundings::Get().season, tint.palette);
  colour.a = tint.colour.a;
  return colour;
}

Colour along(const std::vector<ParticleEmitter::Tint>& values, float fraction) {
  if (values.empty()) return {};
  const float at = fraction * float(values.size() - 1);
  const size_t i = size_t(at);
  return lerp(resolve(values[i]), resolve(values[std::min(i + 1, values.size() - 1)]), at - float(i));
}

// `used` is the fraction of the particle's life that has passed.
int frameAt(const ParticleEmitter& emitter, float age, float used, float phase) {
  if (emitter.framesPerSecond <= 0) return int(std::nearbyint(float(emitter.frames - 1) * used));
  // Four frames at 10 per second, age .5 and phase .5 give 5 + 2 = 7, which wraps to frame 3. The
  // phase keeps particles born together from showing the same frame.
  return int(age * emitter.framesPerSecond + phase * float(emitter.frames)) % emitter.frames;
}

}  // namespace

ParticleSurroundings& ParticleSurroundings::Get() {
  static ParticleSurroundings surroundings{
      .groundHeight = [](float x, float z) { return NavMesh::GetHeight(x, z, 0); }};
  return surroundings;
}

Vector2 ParticleView::ToView(Vector3 point) const {
  const Vector3 offset = point - position;
  // The lower bound prevents a division by zero, and a change of sign for points behind the
  // camera.
  return Vector2(glm::dot(offset, right), glm::dot(offset, up)) / std::max(glm::dot(offset, forward), .01f);
}

ParticleSimulation::ParticleSimulation(std::shared_ptr<const ParticleEffect> effect) : m_effect(std::move(effect)) {
  m_emitters.resize(m_effect->emitters.size());
  for (size_t i = 0; i < m_emitters.size(); i++) {
    const ParticleEmitter& emitter = m_effect->emitters[i];
    // Estimates how many particles overlap: 20 per second for 10 seconds, with a life of up to 2
    // and a rest of 1, give 60, plus the burst. This only sizes the reservation; repeated bursts
    // and splashes can still grow the vector up to maxCount.
    const float atOnce =
        emitter.rate * std::min(emitter.rateSeconds, emitter.life.to + emitter.restSeconds) + float(emitter.burst);
    m_emitters[i].particles.reserve(std::min(emitter.maxCount, size_t(atOnce) + 8));
    m_emitters[i].sprite = ParticleSprites::Find(emitter.image);
  }
}

void ParticleSimulation::Restart() {
  m_age = 0;
  for (EmitterState& emitter : m_emitters) emitter.due = 0;
}

size_t ParticleSimulation::GetCount() const {
  size_t count = 0;
  for (const EmitterState& emitter : m_emitters) count += emitter.particles.size();
  return count;
}

bool ParticleSimulation::HasMore() const {
  return std::any_of(m_effect->emitters.begin(), m_effect->emitters.end(),
                     [this](const ParticleEmitter& e) { return !e.HasEnd() || m_age <= e.GetEnd(); });
}

bool ParticleSimulation::FillsView() const {
  return std::any_of(m_effect->emitters.begin(), m_effect->emitters.end(),
                     [](const ParticleEmitter& e) { return e.shape == ParticleEmitter::eView; });
}

// ---- a step ----

void ParticleSimulation::Step(const Matrix4& transform, const ParticleView* view, bool emits) {
  m_scale = glm::length(Vector3(transform[0]));
  for (size_t i = 0; i < m_emitters.size(); i++) {
    const ParticleEmitter& emitter = m_effect->emitters[i];
    std::vector<Particle>& particles = m_emitters[i].particles;
    // The factors of successive steps multiply to exp(-drag * time), so drag is a rate per second.
    const float slowing = std::exp(-emitter.drag * Clock::kStep);
    // Survivors move forward within the same vector, which keeps them oldest first and allocates
    // nothing.
    size_t kept = 0;
    for (Particle& particle : particles)
      if (Move(emitter, particle, view, slowing)) particles[kept++] = particle;
    particles.resize(kept);
  }
  // Landings only queue their splashes, because spawning inside the loop above could reallocate
  // the vector it walks through. Splashes appear even while emission is paused, and first move in
  // the next step.
  for (const Splash& splash : m_splashes)
    for (int n = 0; n < splash.count; n++)
      Spawn(splash.emitter, placement(splash.position, identityRotation(), Vector3(m_scale)), view);
  m_splashes.clear();
  if (!emits) return;
  for (size_t i = 0; i < m_emitters.size(); i++) Emit(i, transform, view);
  m_age += Clock::kStep;
}

void ParticleSimulation::Emit(size_t index, const Matrix4& transform, const ParticleView* view) {
  const ParticleEmitter& emitter = m_effect->emitters[index];
  // The fraction carries over between steps: at .4 particles per step, `due` reaches 1.2 in the
  // third step, spawns one and keeps .2.
  if (m_age < emitter.rateSeconds)
    for (m_emitters[index].due += emitter.rate * Clock::kStep; m_emitters[index].due >= 1; m_emitters[index].due--)
      Spawn(index, transform, view);

  // The bursts whose time lies within this step.
  const float from = m_age - emitter.burstAt, to = from + Clock::kStep;
  // The first burst needs its own test, since a burst at time 0 crosses no multiple of the
  // interval. Later ones do: with an interval of 2, a step from 1.99 to 2.01 raises the quotient's
  // floor from 0 to 1.
  const bool isFirst = from <= 0 && to > 0;
  const bool isRepeated = from > 0 && std::floor(to / emitter.burstEvery) > std::floor(from / emitter.burstEvery);
  if (isFirst || isRepeated)
    for (int n = 0; n < emitter.burst; n++) Spawn(index, transform, view);
}

void ParticleSimulation::Spawn(size_t index, const Matrix4& transform, const ParticleView* view) {
  const ParticleEmitter& emitter = m_effect->emitters[index];
  std::vector<Particle>& particles = m_emitters[index].particles;
  const bool fillsView = emitter.shape == ParticleEmitter::eView;
  // A full emitter skips the new particle and never replaces an old one.
  if (particles.size() >= emitter.maxCount || (fillsView && !view)) return;

  const float turn = s_random.Between(0, 2 * kPi);
  // The square root spreads particles evenly over the disc's area: a draw of .25 gives half the
  // radius, which encloses a quarter of the area.
  const float reach = emitter.shape == ParticleEmitter::eRing ? 1 : std::sqrt(s_random.Unit());
  const Vector3 rim = Vector3(std::cos(turn), 0, std::sin(turn)) * reach;
  Vector3 offset = rim * emitter.radius;
  if (emitter.shape == ParticleEmitter::eBox) offset = scatter() * emitter.size3 * .5f;
  // The rim tilts the direction away from the axis, less so near the centre. Normalising before
  // the scatter makes the spread independent of the length of the aim.
  const Vector3 aim = normalised(normalised(emitter.aim + rim * emitter.outwards) + scatter() * emitter.spread);

  Particle particle{};
  if (fillsView) {
    const Vector2 point{s_random.SignedUnit() * kEdge * view->halfWidth,
                        s_random.SignedUnit() * kEdge * view->halfHeight};
    const float down = view->position.y - view->FromView(point, 1).y;  // descent per unit of distance
    // Stops the ray at the ground so that no particle starts below it: 10 units above the level, a
    // ray that descends .5 per unit ends at distance 20. Rays that do not descend keep the full
    // range.
    const float far = down > 0 ? std::min(emitter.farthest, (view->position.y - view->level) / down) : emitter.farthest;
    particle.position = view->FromView(point, s_random.Between(std::min(emitter.nearest, far), far));
    particle.velocity = aim * draw(emitter.speed);
    particle.size = draw(emitter.size);
  } else {
    particle.position = transformPoint(transform, offset + emitter.at);
    particle.velocity = transformDirection(transform, aim * draw(emitter.speed));
    particle.size = draw(emitter.size) * m_scale;
  }
  particle.angle = draw(emitter.turn) * kDegrees;
  particle.spin = draw(emitter.spin) * kDegrees;
  particle.phase = s_random.Unit();
  particle.life = particle.lifeLeft = draw(emitter.life);
  particle.restLeft = -1;
  particle.ground = particle.position.y;  // makes its first step query the ground
  particle.colourChoice = s_random.Below(int(emitter.colourChoices.size()));
  particles.push_back(particle);
}

// Wind and sway are added here and not stored in the particle, so drag and gravity never act on
// them. Move and AddQuad share this result, which makes streaks point along the real motion.
Vector3 ParticleSimulation::GetVelocity(const ParticleEmitter& emitter, const Particle& particle, float zoom) {
  Vector3 velocity = particle.velocity + ParticleSurroundings::Get().wind * emitter.wind;
  if (emitter.sway > 0) {
    const float t = ((particle.life - particle.lifeLeft) * emitter.swings + particle.phase) * 2 * kPi;
    velocity += Vector3(std::sin(t), .25f * std::sin(2 * t), std::cos(t * .7f)) * emitter.sway;
  }
  return velocity * zoom;
}

bool ParticleSimulation::Move(const ParticleEmitter& emitter, Particle& particle, const ParticleView* view,
                              float slowing) {
  // A resting particle only counts down. Its life stands still, so its size and colour stay those
  // of the landing while it fades.
  if (particle.restLeft >= 0) return (particle.restLeft -= Clock::kStep) > 0;
  if ((particle.lifeLeft -= Clock::kStep) <= 0) return false;
  const bool fillsView = emitter.shape == ParticleEmitter::eView;
  if (fillsView && !view) return false;

  particle.velocity.y -= emitter.gravity * m_scale * Clock::kStep;
  particle.velocity *= slowing;
  particle.position += GetVelocity(emitter, particle, fillsView ? view->GetZoom() : 1) * Clock::kStep;
  particle.angle += particle.spin * Clock::kStep;
  if (fillsView) {  // particles that leave the view wrap around
    const Vector2 edge = kEdge * Vector2(view->halfWidth, view->halfHeight);
    const Vector2 before = view->ToView(particle.position);
    Vector2 point = before;
    // Moves the point by one full width or height: with an edge of .71, a point at .75 reappears
    // at -.67. One step shifts it only once, so a particle far outside may need several.
    for (int axis = 0; axis < 2; axis++)
      if (std::abs(point[axis]) > edge[axis]) point[axis] -= std::copysign(2 * edge[axis], point[axis]);
    if (point != before) particle.position = view->FromView(point, view->GetDistance(particle.position));
  }
  return emitter.landing == ParticleEmitter::eFallsOn || Land(emitter, particle);
}

bool ParticleSimulation::Land(const ParticleEmitter& emitter, Particle& particle) {
  // The last known ground height saves queries: over ground at 3, a particle asks again only once
  // it is at 5 or lower. From there on it asks in every step, as the terrain may change beneath
  // it.
  if (particle.position.y > particle.ground + kGroundCheckHeight) return true;
  particle.ground = ParticleSurroundings::Get().groundHeight(particle.position.x, particle.position.z);
  if (particle.position.y > particle.ground) return true;
  particle.position.y = particle.ground + kAboveGround;
  particle.restLeft = emitter.restSeconds;
  for (auto& [name, count] : emitter.splashes)
    m_splashes.push_back({m_effect->FindEmitter(name), count, particle.position});
  // Any other landing mode removes the particle now, after its splashes have been queued.
  return emitter.landing == ParticleEmitter::eRests;
}

// ---- drawing ----

void ParticleSimulation::AddQuads(const ParticleView& view, std::vector<ParticleVertex>& vertices) const {
  for (size_t i = 0; i < m_emitters.size(); i++)
    for (const Particle& particle : m_emitters[i].particles)
      AddQuad(m_effect->emitters[i], particle, m_emitters[i].sprite, view, vertices);
}

void ParticleSimulation::AddQuad(const ParticleEmitter& emitter, const Particle& particle, const Rect& sprite,
                                 const ParticleView& view, std::vector<ParticleVertex>& vertices) {
  const float used = clamp01(1 - particle.lifeLeft / particle.life);
  const float zoom = emitter.shape == ParticleEmitter::eView ? view.GetZoom() : 1;
  const float size = particle.size * along(emitter.growth, used) * zoom;
  const float distance = view.GetDistance(particle.position);
  // Also drops everything behind the camera, so the divisions by distance below are well defined.
  if (distance < kNearest || size <= 0) return;

  const Vector3 velocity = GetVelocity(emitter, particle, zoom);
  const Vector2 middle = view.ToView(particle.position);
  // Sizes become tangents here: size .1 at distance 10 gives .01 to each side of the middle. The
  // reach adds the height and the streak, so a quad is not dropped while part of it is still in
  // view.
  const float half = size / distance,
              reach = half * std::max(1.f, emitter.ratio) + glm::length(velocity) * emitter.stretch / distance;
  if (std::abs(middle.x) > view.halfWidth + reach || std::abs(middle.y) > view.halfHeight + reach) return;

  Colour colour = along(emitter.colours, used);
  if (!emitter.colourChoices.empty()) colour = colour * resolve(emitter.colourChoices[size_t(particle.colourChoice)]);
  if (particle.restLeft >= 0) colour.a *= clamp01(particle.restLeft / emitter.restSeconds);
  const float light = emitter.isLit ? ParticleSurroundings::Get().skyLight : 1;

  // Moves the quad half its width towards the camera, so that the ground does not clip it.
  const float nearer = std::max(distance - size, distance / 2);
  Vector3 corners[4];
  if (emitter.isFlat) {  // lies on the ground
    const Vector2 ahead = emitter.isAlignedToVelocity ? normalised(Vector2(velocity.x, velocity.z))
                                                      : Vector2(std::cos(particle.angle), std::sin(particle.angle));
    const Vector3 x = Vector3(ahead.x, 0, ahead.y) * size, y = Vector3(x.z, 0, -x.x) * emitter.ratio;
    for (int k = 0; k < 4; k++) {
      const Vector3 corner = particle.position + (k % 2 ? x : -x) + (k / 2 ? y : -y);
      // Each corner slides along its own line of sight, so the quad looks the same on the screen
      // and only its depth changes.
      corners[k] = view.position + (corner - view.position) * (nearer / distance);
    }
  } else {
    Vector2 head = middle,
            tail = emitter.stretch > 0 ? view.ToView(particle.position - velocity * emitter.stretch) : middle;
    Vector2 x(std::cos(particle.angle), std::sin(particle.angle));
    // The direction is that of the last .01 seconds on the screen. The factor enlarges the tiny
    // difference before it is normalised and does not alter its direction.
    if (emitter.isAlignedToVelocity) x = normalised((head - view.ToView(particle.position - velocity * .01f)) * 1e3f);
    float thin = half * emitter.ratio;
    // Streaks below the minimum trade width for opacity: at half the minimum they are drawn twice
    // as wide with half the alpha.
    if (emitter.stretch > 0 && thin < kThinnest * view.pixel) {
      colour.a *= thin / (kThinnest * view.pixel);
      thin = kThinnest * view.pixel;
    }
    const Vector2 down =
        Vector2(x.y, -x.x) * (emitter.isAlignedToVelocity && x.x < 0 ? -thin : thin);  // never upside down
    head += x * half;
    tail -= x * half;
    const Vector2 points[] = {tail - down, head - down, tail + down, head + down};
    for (int k = 0; k < 4; k++) corners[k] = view.FromView(points[k], nearer);
  }

  // The frames lie side by side in the sprite, so a frame number only shifts the left edge.
  const float width = sprite.width / float(emitter.frames);
  const float left =
      sprite.x + width * float(frameAt(emitter, particle.life - particle.lifeLeft, used, particle.phase));
  for (int k = 0; k < 4; k++)
    vertices.push_back({corners[k],
                        {left + (k % 2 ? width : 0), sprite.y + (k / 2 ? 0 : sprite.height)},
                        Colour{colour.r * light, colour.g * light, colour.b * light, colour.a},
                        ColourBytes::ToByte(emitter.glow)});
}
