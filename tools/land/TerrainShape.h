#pragma once
#include <array>

#include "Coast.h"
#include "IslandSource.h"

// The bands of a cliff from its grass edge down to its foot, and where they begin and end relative to its width.
enum Band { eLip, eSoil, eUpperRock, eLowerRock, eBands };
constexpr float kBandEdge[eBands + 1] = {0, .20f, .27f, .62f, 1};
// A tier's edge is rock below this value of TerrainSample::Slope, and grass or sand above it. Sand covers more of the
// sides of a ramp than grass does.
constexpr float gentleSlope(size_t tier) { return tier == 0 ? .2f : .5f; }

// Everything that determines the surface at a point. Values can be interpolated linearly along an edge.
struct TerrainSample {
  static constexpr size_t kTiers = IslandSource::kMaxTiers;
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
  // From 0 up: on the tier. From -1 down: beyond its foot.
  float Edge(size_t tier) const { return values[eEdge + tier]; }
  float Slope(size_t tier) const { return values[eSlope + tier]; }  // from cliff (0) to walkable slope (1)
  float Width(size_t tier) const { return values[eWidth + tier]; }  // units from edge 0 to edge -1
};

// Evaluates the height and the cliffs of an island at any point.
class TerrainShape {
 public:
  static constexpr float kSeaBed = -3.2f;

  explicit TerrainShape(IslandSource source);

  const IslandSource& GetSource() const { return m_source; }
  const std::vector<Ground>& GetGrounds() const { return m_source.grounds; }
  const std::vector<Tier>& GetTiers() const { return m_source.tiers; }

  TerrainSample At(float x, float z) const;
  float Surface(const TerrainSample& sample) const;
  float Shore(Vector2 position) const { return m_coast.Shore(position); }

 private:
  bool Holds(size_t tier, size_t ground) const;
  float ToNextGround(size_t from, float x, float z) const;
  float LandHeight(float x, float z) const;
  float EdgeDistance(size_t tier, float x, float z) const;
  float EndBeforeLowerGround(size_t tier, float edge, float width, float x, float z) const;
  void FindEdgeWidth(size_t tier, Vector2 position, float& width, float& slope) const;
  Vector2 UpperEdge(size_t tier, float edge, Vector2 position) const;

  IslandSource m_source;
  Coast m_coast;
};
