#pragma once
#include <array>

#include "Coast.h"
#include "IslandSource.h"

// A rock face from its grass lip down to its foot. Bands end and begin at these shares of its width.
enum Band { eLip, eSoil, eUpperRock, eLowerRock, eBands };
constexpr float kBandEdge[eBands + 1] = {0, .20f, .27f, .62f, 1};
// Above this value of Spot::Slope an edge is covered with grass or sand, below it is a rock face. The sand of
// the lowest tier drifts further up the sides of a ramp than the grass of the others grows.
constexpr float gentleSlope(size_t tier) { return tier == 0 ? .2f : .5f; }

// All that decides the surface at one place. The values may be mixed linearly along a triangle's edge.
struct Spot {
  static constexpr size_t kTiers = IslandSource::kMostTiers;
  enum Value : size_t {
    eX,
    eZ,
    eBeach,
    eLand,
    eEdge,
    eSlope = eEdge + kTiers,
    eWidth = eSlope + kTiers,
    eValues = eWidth + kTiers
  };
  std::array<float, eValues> values{};

  float X() const { return values[eX]; }
  float Z() const { return values[eZ]; }
  Vector2 Place() const { return {X(), Z()}; }
  float Beach() const { return values[eBeach]; }  // height of the beach and the sea bed
  float Land() const { return values[eLand]; }    // height of the lowest tier
  float Edge(size_t tier) const {
    return values[eEdge + tier];
  }  // 0 and more: on the tier, -1 and less: below its foot
  float Slope(size_t tier) const {
    return values[eSlope + tier];
  }  // 1: its edge is a walkable slope here, 0: a rock face
  float Width(size_t tier) const { return values[eWidth + tier]; }  // units from edge 0 to edge -1
};

// The shape of the land, as its source tells it.
class Landform {
 public:
  static constexpr float kSeaBed = -3.2f;

  explicit Landform(IslandSource source);

  const IslandSource& GetSource() const { return m_source; }
  const std::vector<Ground>& GetGrounds() const { return m_source.grounds; }
  const std::vector<Tier>& GetTiers() const { return m_source.tiers; }

  Spot At(float x, float z) const;
  float Surface(const Spot& spot) const;
  float Shore(Vector2 place) const { return m_coast.Shore(place); }

 private:
  bool Holds(size_t tier, size_t ground) const;
  float ToNextGround(size_t from, float x, float z) const;
  float LandHeight(float x, float z) const;
  float EdgeDistance(size_t tier, float x, float z) const;
  float EndBeforeLowerGround(size_t tier, float edge, float width, float x, float z) const;
  void FindEdgeWidth(size_t tier, Vector2 place, float& width, float& slope) const;
  Vector2 UpperEdge(size_t tier, float edge, Vector2 place) const;

  IslandSource m_source;
  Coast m_coast;
};
