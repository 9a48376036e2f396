#include "AdaptiveGrid.h"

#include <algorithm>
#include <cmath>

// The longest triangle edges, in units.
constexpr float kFaceStep = 2.9f;  // across a cliff
constexpr float kBeachStep = 2.9f, kShallowsStep = 5.7f, kRimStep = 4.1f;

AdaptiveGrid::AdaptiveGrid(const TerrainShape& land) : m_land(land), m_used(size_t(kPoints * kPoints)) {
  for (int row = 0; row < kPoints; row++)
    for (int column = 0; column < kPoints; column++)
      m_samples.push_back(land.At(LandFile::kCorner.x + float(column), LandFile::kCorner.y + float(row)));
  for (int row = 0; row < kPoints; row++)
    for (int column = 0; column < kPoints; column++)
      if (IsNeeded(column, row)) Use(column, row);
}

float AdaptiveGrid::Step::Length() const { return 2 * std::sqrt(float(columns * columns + rows * rows)); }

// The four corners of the terrain do not split an edge.
AdaptiveGrid::Step AdaptiveGrid::Halved(int column, int row) {
  const int step = (column | row) & -(column | row);  // the largest power of two that divides both
  if (step == 0 || step >= kSide) return {0, 0};
  if (!(column & step)) return {0, step};
  if (!(row & step)) return {step, 0};
  return {step, ((column + step) / (2 * step) + (row + step) / (2 * step)) & 1 ? -step : step};
}

// The opposite corners are at the same distance as the ends of the edge, turned by 90 degrees.
void AdaptiveGrid::Use(int column, int row) {
  if (column < 0 || row < 0 || column >= kPoints || row >= kPoints || IsUsed(column, row)) return;
  m_used[Index(column, row)] = true;
  const Step step = Halved(column, row);
  if (!step.columns && !step.rows) return;
  Use(column - step.rows, row + step.columns);
  Use(column + step.rows, row - step.columns);
}

bool AdaptiveGrid::IsNeeded(int column, int row) const {
  const Step step = Halved(column, row);
  if (!step.columns && !step.rows) return true;
  const TerrainSample& middle = m_samples[Index(column, row)];
  const TerrainSample& from = m_samples[Index(column + step.columns, row + step.rows)];
  const TerrainSample& to = m_samples[Index(column - step.columns, row - step.rows)];
  for (const Ground& ground : m_land.GetGrounds()) {
    const auto isInside = [&](const TerrainSample& sample) { return ground.Distance(sample.X(), sample.Z()) == 0; };
    if (isInside(middle) && isInside(from) && isInside(to)) return false;
  }
  const float length = step.Length();
  return LeavesGround(middle, from, to, length) || IsTooLongAtCliff(middle, length) || Bends(middle, from, to, length);
}

// A building ground is flat up to its border only if every edge that leaves it for lower or higher land is split down
// to single units, because edges cross whole coordinates only at grid points. Other edges may extend slightly beyond
// it, but not onto another ground, because buildings stand only on triangles that lie on one ground.
bool AdaptiveGrid::LeavesGround(const TerrainSample& middle, const TerrainSample& from, const TerrainSample& to,
                                float length) const {
  const auto isOnAnyGround = [&](const TerrainSample* sample) {
    return std::ranges::any_of(m_land.GetGrounds(),
                               [&](const Ground& ground) { return ground.Distance(sample->X(), sample->Z()) == 0; });
  };
  const bool staysOnGrounds = isOnAnyGround(&middle) && isOnAnyGround(&from) && isOnAnyGround(&to);
  for (const Ground& ground : m_land.GetGrounds()) {
    int inside = 0;
    bool isLevel = true;
    for (const TerrainSample* sample : {&middle, &from, &to}) {
      inside += ground.Distance(sample->X(), sample->Z()) == 0;
      isLevel &= m_land.Surface(*sample) == ground.height;
    }
    if (inside && (!isLevel || (inside < 3 && (staysOnGrounds || length > kRimStep)))) return true;
  }
  return false;
}

// Whether an edge near a visible cliff is too long for it. Where the coastal cliff turns into a ramp the terrain
// twists, so edges there are always split.
bool AdaptiveGrid::IsTooLongAtCliff(const TerrainSample& middle, float length) const {
  const bool isBeachRampSide = middle.Slope(0) > .05f && middle.Slope(0) < .7f && std::abs(middle.Edge(0) + .5f) < .6f;
  if (length <= kFaceStep) return isBeachRampSide;
  for (size_t tier = m_land.GetTiers().size(); tier-- > 0;) {
    const float inside = middle.Edge(tier) * middle.Width(tier);
    const bool isSeen = tier == 0 || (m_land.GetTiers()[tier].height > middle.Land() && middle.Edge(0) > -1);
    if (isSeen && inside < length * .5f && inside > -middle.Width(tier) - length * .5f) return true;
    if (tier && inside >= length * .5f && middle.Edge(0) > 0) return false;  // this tier covers all lower ones
  }
  return false;
}

bool AdaptiveGrid::Bends(const TerrainSample& middle, const TerrainSample& from, const TerrainSample& to,
                         float length) const {
  bool isOnTier = false;
  for (size_t tier = 1; tier < m_land.GetTiers().size(); tier++)
    isOnTier |= middle.Edge(tier) * middle.Width(tier) >= length * .5f;
  const auto bend = [](float here, float a, float b) { return std::abs(here - (a + b) * .5f); };
  if (!(isOnTier && middle.Edge(0) > 0) && middle.Edge(0) > -1 && bend(middle.Land(), from.Land(), to.Land()) > .07f)
    return true;
  const float shore = m_land.Shore(middle.Place());
  if (middle.Edge(0) < 1 && shore > -4 - length * .5f && length > (shore > -.5f ? kBeachStep : kShallowsStep))
    return true;
  return middle.Edge(0) < 0 && bend(middle.Beach(), from.Beach(), to.Beach()) > .25f;
}
