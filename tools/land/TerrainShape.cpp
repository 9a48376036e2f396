#include "TerrainShape.h"

#include <algorithm>
#include <cmath>

#include "SmoothMinMax.h"
#include "engine/base/Noise.h"

namespace {

constexpr float kCliffWidth = .95f;  // horizontal width of a cliff, units
constexpr float kLipDepth = .36f, kSoilDepth = .64f;
constexpr float kMinSliver = .09f;  // units; narrower strips are not clipped

float beachHeight(float shore) {
  return shore > 0 ? .95f * (1 - std::exp(-shore * .30f)) : std::max(TerrainShape::kSeaBed, .30f * shore);
}

// The profile of a cliff: how far down the surface is, from 0 to 1, at a fraction of the horizontal distance from its
// top to its foot. `drop` is the cliff's height.
float faceProfile(float share, float drop, float wobble) {
  const float lip = std::min(kLipDepth / drop, .40f), soil = std::min(kSoilDepth / drop, .66f);
  const float depth[eBands + 1] = {0, lip, soil, lerp(soil, 1, .52f + wobble * .22f), 1};
  int band = 0;
  while (band < eBands - 1 && share > kBandEdge[band + 1]) band++;
  return lerp(depth[band], depth[band + 1], (share - kBandEdge[band]) / (kBandEdge[band + 1] - kBandEdge[band]));
}

}  // namespace

TerrainShape::TerrainShape(IslandSource source) : m_source(std::move(source)), m_coast(m_source) {}

bool TerrainShape::Holds(size_t tier, size_t ground) const {
  const auto& held = m_source.tiers[tier].holds;
  return tier == 0 || std::find(held.begin(), held.end(), ground) != held.end();
}

float TerrainShape::ToNextGround(size_t from, float x, float z) const {
  float nearest = 1e9f;
  for (size_t i = 0; i < GetGrounds().size(); i++)
    if (i != from) nearest = std::min(nearest, GetGrounds()[i].Distance(x, z));
  return nearest;
}

// The height of the lowest tier, which blends between its building grounds. The flat area extends beyond a ground where
// the next one is far enough away.
float TerrainShape::LandHeight(float x, float z) const {
  float sum = 0, weight = 0;
  for (size_t i = 0; i < GetGrounds().size(); i++) {
    bool isRaised = false;
    for (size_t tier = 1; tier < GetTiers().size(); tier++) isRaised |= Holds(tier, i);
    if (isRaised) continue;
    const Ground& ground = GetGrounds()[i];
    const float away = ground.Distance(x, z), room = std::clamp((away + ToNextGround(i, x, z)) * .5f - 1.3f, 0.f, 2.8f);
    const float reach = room * (.35f + .65f * valueNoise(x * .17f, z * .17f, m_source.seed + 31));
    if (away <= reach) return ground.height;
    const float share = std::pow(away - reach, -1.4f);
    sum += share * ground.height;
    weight += share;
  }
  return weight > 0 ? sum / weight : 0;
}

// The signed distance to a tier's upper edge, positive on the tier.
float TerrainShape::EdgeDistance(size_t tier, float x, float z) const {
  const Tier& shape = GetTiers()[tier];
  const Vector2 position(x, z);
  const uint32_t seed = m_source.seed, number = uint32_t(tier);
  constexpr float nowhere = -99;
  float inside = nowhere;
  if (tier == 0)
    inside = Shore(position) - lerp(shape.minBeach, shape.maxBeach, valueNoise(x * .12f, z * .12f, seed + 1));
  for (const Circle& circle : shape.circles)
    if (!circle.cuts)
      inside = inside <= nowhere ? circle.Inside(position) : smoothMax(inside, circle.Inside(position), 4);
  for (const Circle& circle : shape.circles)
    if (circle.cuts) inside = smoothMin(inside, -circle.Inside(position), 3);
  inside += (fractalNoise(x * .16f + float(tier) * 7, z * .16f, seed + number * 13, 3) - .5f) * shape.rough * 2;

  // A ground lies entirely on its tier. Where there is space, the tier's edge keeps a varying distance from the ground
  // to hide its rectangular shape.
  for (size_t i = 0; i < GetGrounds().size(); i++) {
    if (!Holds(tier, i)) continue;
    const float away = GetGrounds()[i].Distance(x, z);
    const float room = std::clamp((away + ToNextGround(i, x, z) - 2.2f) * .55f, 0.f, tier ? 3.2f : .5f);
    inside = smoothMax(inside, .35f + room * valueNoise(x * .21f, z * .21f, seed + number) - away, 1);
  }
  return EndBeforeLowerGround(tier, inside, kCliffWidth, x, z);
}

// Moves a tier's edge back so that its cliff or ramp, which is `width` wide, ends before the next lower ground. The
// edge varies here too if there is space between the grounds.
float TerrainShape::EndBeforeLowerGround(size_t tier, float edge, float width, float x, float z) const {
  const float wander = smoothStep(.2f, .8f, valueNoise(x * .26f, z * .26f, m_source.seed + 50 + uint32_t(tier)));
  float own = 1e9f;
  for (size_t i = 0; i < GetGrounds().size(); i++)
    if (Holds(tier, i)) own = std::min(own, GetGrounds()[i].Distance(x, z));
  for (size_t i = 0; i < GetGrounds().size(); i++) {
    const Ground& ground = GetGrounds()[i];
    if (Holds(tier, i) || GetTiers()[tier].height <= ground.height) continue;
    const float away = ground.Distance(x, z), room = std::clamp((away + own - width - .2f) * .9f, 0.f, 2.4f);
    edge = std::min(edge, away - width - .1f - room * wander);
  }
  return edge;
}

// Gets the horizontal width of a tier's edge, and whether it is a walkable slope (1) or a cliff (0).
void TerrainShape::FindEdgeWidth(size_t tier, Vector2 position, float& width, float& slope) const {
  width = kCliffWidth, slope = 0;
  for (const Ramp& ramp : GetTiers()[tier].ramps) {
    const float share = 1 - smoothStep(ramp.radius - 2.4f, ramp.radius + 2, distance(position, ramp.middle));
    width = std::max(width, lerp(kCliffWidth, ramp.width, share));
    slope = std::max(slope, share);
  }
}

// The nearest point on a tier's upper edge. Ramps are evaluated there, so they are as wide at the foot as at the top.
Vector2 TerrainShape::UpperEdge(size_t tier, float edge, Vector2 position) const {
  const auto isNear = [&](const Ramp& ramp) { return distance(position, ramp.middle) < ramp.radius + ramp.width + 2; };
  const auto& ramps = GetTiers()[tier].ramps;
  if (edge >= 0 || std::none_of(ramps.begin(), ramps.end(), isNear)) return position;
  constexpr float step = .6f;
  const auto inside = [&](float x, float z) { return EdgeDistance(tier, position.x + x, position.y + z); };
  const Vector2 up(inside(step, 0) - inside(-step, 0), inside(0, step) - inside(0, -step));
  return glm::length(up) > .1f ? position - normalised(up) * edge : position;
}

TerrainSample TerrainShape::At(float x, float z) const {
  TerrainSample sample;
  sample.values[TerrainSample::eX] = x;
  sample.values[TerrainSample::eZ] = z;
  sample.values[TerrainSample::eBeach] = beachHeight(Shore({x, z}));
  sample.values[TerrainSample::eLand] = LandHeight(x, z);
  for (size_t tier = 0; tier < TerrainSample::kTiers; tier++) sample.values[TerrainSample::eEdge + tier] = -9;
  for (size_t tier = 0; tier < GetTiers().size(); tier++) {
    const float inside = EdgeDistance(tier, x, z);
    float width, slope, nearest = 0;
    FindEdgeWidth(tier, UpperEdge(tier, inside, {x, z}), width, slope);
    float edge = EndBeforeLowerGround(tier, inside, width, x, z) / width;
    for (float band : kBandEdge)
      if (std::abs(edge + band) < std::abs(edge + nearest)) nearest = band;
    if (std::abs(edge + nearest) * width < kMinSliver) edge = -nearest;
    sample.values[TerrainSample::eEdge + tier] = edge;
    sample.values[TerrainSample::eWidth + tier] = width;
    sample.values[TerrainSample::eSlope + tier] = slope;
  }
  return sample;
}

float TerrainShape::Surface(const TerrainSample& sample) const {
  const float wobble = hashPosition(sample.X(), sample.Z()) * 2 - 1;
  const auto fall = [&](size_t tier, float top, float foot) {
    const float down = clamp01(-sample.Edge(tier));
    return down == 0 ? top : top - (top - foot) * lerp(faceProfile(down, top - foot, wobble), down, sample.Slope(tier));
  };
  if (sample.Edge(0) <= -1) return sample.Beach();
  float height = sample.Land();
  for (size_t tier = 1; tier < GetTiers().size(); tier++)
    if (sample.Edge(tier) > -1 && GetTiers()[tier].height > height)
      height = fall(tier, GetTiers()[tier].height, height);
  return fall(0, height, sample.Beach());  // the coastal cliff cuts through all tiers
}
