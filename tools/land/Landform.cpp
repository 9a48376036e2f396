#include "Landform.h"

#include <algorithm>
#include <cmath>

#include "Shapes.h"
#include "engine/base/Noise.h"

namespace {

constexpr float kFaceWidth = .95f;  // of a rock face, seen from above
constexpr float kLipDepth = .36f, kSoilDepth = .64f;
constexpr float kLeastSlice = .09f;  // units; thinner ones are not cut

float beachHeight(float shore) {
  return shore > 0 ? .95f * (1 - std::exp(-shore * .30f)) : std::max(Landform::kSeaBed, .30f * shore);
}

// How far down (0..1) the surface lies at a share of the way from lip to foot of a face that is `drop` high.
float faceProfile(float share, float drop, float wobble) {
  const float lip = std::min(kLipDepth / drop, .40f), soil = std::min(kSoilDepth / drop, .66f);
  const float depth[eBands + 1] = {0, lip, soil, lerp(soil, 1, .52f + wobble * .22f), 1};
  int band = 0;
  while (band < eBands - 1 && share > kBandEdge[band + 1]) band++;
  return lerp(depth[band], depth[band + 1], (share - kBandEdge[band]) / (kBandEdge[band + 1] - kBandEdge[band]));
}

}  // namespace

Landform::Landform(IslandSource source) : m_source(std::move(source)), m_coast(m_source) {}

bool Landform::Holds(size_t tier, size_t ground) const {
  const auto& held = m_source.tiers[tier].holds;
  return tier == 0 || std::find(held.begin(), held.end(), ground) != held.end();
}

float Landform::ToNextGround(size_t from, float x, float z) const {
  float nearest = 1e9f;
  for (size_t i = 0; i < GetGrounds().size(); i++)
    if (i != from) nearest = std::min(nearest, GetGrounds()[i].Distance(x, z));
  return nearest;
}

// Between the grounds of the lowest tier the land is a mix of their heights. A ground's flat part reaches beyond its
// rectangle where there is room, and exactly up to its edge where the next ground is near.
float Landform::LandHeight(float x, float z) const {
  float sum = 0, weight = 0;
  for (size_t i = 0; i < GetGrounds().size(); i++) {
    bool isRaised = false;
    for (size_t tier = 1; tier < GetTiers().size(); tier++) isRaised |= Holds(tier, i);
    if (isRaised) continue;
    const Ground& ground = GetGrounds()[i];
    const float away = ground.Distance(x, z), room = std::clamp((away + ToNextGround(i, x, z)) * .5f - 1.3f, 0.f, 2.8f);
    const float reach = room * (.35f + .65f * softNoise(x * .17f, z * .17f, m_source.seed + 31));
    if (away <= reach) return ground.height;
    const float share = std::pow(away - reach, -1.4f);
    sum += share * ground.height;
    weight += share;
  }
  return weight > 0 ? sum / weight : 0;
}

// Units inside a tier's upper edge, negative outside.
float Landform::EdgeDistance(size_t tier, float x, float z) const {
  const Tier& shape = GetTiers()[tier];
  const Vector2 place(x, z);
  const uint32_t seed = m_source.seed, number = uint32_t(tier);
  constexpr float nowhere = -99;
  float inside = nowhere;
  if (tier == 0)
    inside = Shore(place) - lerp(shape.leastBeach, shape.mostBeach, softNoise(x * .12f, z * .12f, seed + 1));
  for (const Blob& blob : shape.blobs)
    if (!blob.cuts) inside = inside <= nowhere ? blob.Inside(place) : softMax(inside, blob.Inside(place), 4);
  for (const Blob& blob : shape.blobs)
    if (blob.cuts) inside = softMin(inside, -blob.Inside(place), 3);
  inside += (roughNoise(x * .16f + float(tier) * 7, z * .16f, seed + number * 13, 3) - .5f) * shape.rough * 2;

  // A ground lies wholly on its tier. Where there is room the edge keeps away from the rectangle, so that nobody sees
  // one.
  for (size_t i = 0; i < GetGrounds().size(); i++) {
    if (!Holds(tier, i)) continue;
    const float away = GetGrounds()[i].Distance(x, z);
    const float room = std::clamp((away + ToNextGround(i, x, z) - 2.2f) * .55f, 0.f, tier ? 3.2f : .5f);
    inside = softMax(inside, .35f + room * softNoise(x * .21f, z * .21f, seed + number) - away, 1);
  }
  return EndBeforeLowerGround(tier, inside, kFaceWidth, x, z);
}

// Moves a tier's edge back, so that its face or ramp of the given width has its foot before the next lower ground
// begins. Where the tier's own grounds leave room the edge wanders here, too.
float Landform::EndBeforeLowerGround(size_t tier, float edge, float width, float x, float z) const {
  const float wander = smoothStep(.2f, .8f, softNoise(x * .26f, z * .26f, m_source.seed + 50 + uint32_t(tier)));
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

// How far a tier's edge takes to come down, and whether as a walkable slope (1) or a rock face (0).
void Landform::FindEdgeWidth(size_t tier, Vector2 place, float& width, float& slope) const {
  width = kFaceWidth, slope = 0;
  for (const Ramp& ramp : GetTiers()[tier].ramps) {
    const float share = 1 - smoothStep(ramp.radius - 2.4f, ramp.radius + 2, distance(place, ramp.middle));
    width = std::max(width, lerp(kFaceWidth, ramp.width, share));
    slope = std::max(slope, share);
  }
}

// The place on a tier's upper edge from which one comes down to a place. A ramp is as wide at its foot as at its top
// because its width is asked for there.
Vector2 Landform::UpperEdge(size_t tier, float edge, Vector2 place) const {
  const auto isNear = [&](const Ramp& ramp) { return distance(place, ramp.middle) < ramp.radius + ramp.width + 2; };
  const auto& ramps = GetTiers()[tier].ramps;
  if (edge >= 0 || std::none_of(ramps.begin(), ramps.end(), isNear)) return place;
  constexpr float step = .6f;
  const auto inside = [&](float x, float z) { return EdgeDistance(tier, place.x + x, place.y + z); };
  const Vector2 up(inside(step, 0) - inside(-step, 0), inside(0, step) - inside(0, -step));
  return glm::length(up) > .1f ? place - normalised(up) * edge : place;
}

Spot Landform::At(float x, float z) const {
  Spot spot;
  spot.values[Spot::eX] = x;
  spot.values[Spot::eZ] = z;
  spot.values[Spot::eBeach] = beachHeight(Shore({x, z}));
  spot.values[Spot::eLand] = LandHeight(x, z);
  for (size_t tier = 0; tier < Spot::kTiers; tier++) spot.values[Spot::eEdge + tier] = -9;
  for (size_t tier = 0; tier < GetTiers().size(); tier++) {
    const float inside = EdgeDistance(tier, x, z);
    float width, slope, nearest = 0;
    FindEdgeWidth(tier, UpperEdge(tier, inside, {x, z}), width, slope);
    float edge = EndBeforeLowerGround(tier, inside, width, x, z) / width;
    for (float band : kBandEdge)
      if (std::abs(edge + band) < std::abs(edge + nearest)) nearest = band;
    if (std::abs(edge + nearest) * width < kLeastSlice) edge = -nearest;
    spot.values[Spot::eEdge + tier] = edge;
    spot.values[Spot::eWidth + tier] = width;
    spot.values[Spot::eSlope + tier] = slope;
  }
  return spot;
}

float Landform::Surface(const Spot& spot) const {
  const float wobble = chanceAt(spot.X(), spot.Z()) * 2 - 1;
  const auto fall = [&](size_t tier, float top, float foot) {
    const float down = clamp01(-spot.Edge(tier));
    return down == 0 ? top : top - (top - foot) * lerp(faceProfile(down, top - foot, wobble), down, spot.Slope(tier));
  };
  if (spot.Edge(0) <= -1) return spot.Beach();
  float height = spot.Land();
  for (size_t tier = 1; tier < GetTiers().size(); tier++)
    if (spot.Edge(tier) > -1 && GetTiers()[tier].height > height) height = fall(tier, GetTiers()[tier].height, height);
  return fall(0, height, spot.Beach());  // the coast cuts through everything
}
