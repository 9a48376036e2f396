#include "Lattice.h"

#include <cmath>

// Longest sides, in units.
constexpr float kFaceStep = 2.9f;  // that a rock face may cross
constexpr float kBeachStep = 2.9f, kShallowsStep = 5.7f, kRimStep = 4.1f;

Lattice::Lattice(const Landform& land) : m_land(land), m_used(size_t(kPoints * kPoints)) {
  for (int row = 0; row < kPoints; row++)
    for (int column = 0; column < kPoints; column++)
      m_spots.push_back(land.At(LandFile::kCorner.x + float(column), LandFile::kCorner.y + float(row)));
  for (int row = 0; row < kPoints; row++)
    for (int column = 0; column < kPoints; column++)
      if (IsNeeded(column, row)) Use(column, row);
}

float Lattice::Step::Length() const { return 2 * std::sqrt(float(columns * columns + rows * rows)); }

// The corners of the whole square halve nothing.
Lattice::Step Lattice::Halved(int column, int row) {
  const int step = (column | row) & -(column | row);
  if (step == 0 || step >= kSide) return {0, 0};
  if (!(column & step)) return {0, step};
  if (!(row & step)) return {step, 0};
  return {step, ((column + step) / (2 * step) + (row + step) / (2 * step)) & 1 ? -step : step};
}

// The corners opposite a halved side lie a quarter turn away, as far.
void Lattice::Use(int column, int row) {
  if (column < 0 || row < 0 || column >= kPoints || row >= kPoints || IsUsed(column, row)) return;
  m_used[Index(column, row)] = true;
  const Step step = Halved(column, row);
  if (!step.columns && !step.rows) return;
  Use(column - step.rows, row + step.columns);
  Use(column + step.rows, row - step.columns);
}

bool Lattice::IsNeeded(int column, int row) const {
  const Step step = Halved(column, row);
  if (!step.columns && !step.rows) return true;
  const Spot& middle = m_spots[Index(column, row)];
  const Spot& from = m_spots[Index(column + step.columns, row + step.rows)];
  const Spot& to = m_spots[Index(column - step.columns, row - step.rows)];
  for (const Ground& ground : m_land.GetGrounds())
    if (ground.Distance(middle.X(), middle.Z()) + ground.Distance(from.X(), from.Z()) +
            ground.Distance(to.X(), to.Z()) ==
        0)
      return false;
  const float length = step.Length();
  return LeavesGround(middle, from, to, length) || MeetsFace(middle, length) || Bends(middle, from, to, length);
}

// The lattice crosses whole numbers only in lattice points. So a ground is flat up to its last line if every side that
// leaves it for lower or higher land is halved down to single units. Other sides may reach a little over the line.
bool Lattice::LeavesGround(const Spot& middle, const Spot& from, const Spot& to, float length) const {
  for (const Ground& ground : m_land.GetGrounds()) {
    int inside = 0;
    bool isLevel = true;
    for (const Spot* spot : {&middle, &from, &to}) {
      inside += ground.Distance(spot->X(), spot->Z()) == 0;
      isLevel &= m_land.Surface(*spot) == ground.height;
    }
    if (inside && (!isLevel || (inside < 3 && length > kRimStep))) return true;
  }
  return false;
}

// Whether a rock face that one can see comes near a side that is too long for it. Where the coast's face
// turns into a ramp the land twists, so every side there is too long.
bool Lattice::MeetsFace(const Spot& middle, float length) const {
  const bool isBeachRampSide = middle.Slope(0) > .05f && middle.Slope(0) < .7f && std::abs(middle.Edge(0) + .5f) < .6f;
  if (length <= kFaceStep) return isBeachRampSide;
  for (size_t tier = m_land.GetTiers().size(); tier-- > 0;) {
    const float inside = middle.Edge(tier) * middle.Width(tier);
    const bool isSeen = tier == 0 || (m_land.GetTiers()[tier].height > middle.Land() && middle.Edge(0) > -1);
    if (isSeen && inside < length * .5f && inside > -middle.Width(tier) - length * .5f) return true;
    if (tier && inside >= length * .5f && middle.Edge(0) > 0) return false;  // all below lies under this tier
  }
  return false;
}

bool Lattice::Bends(const Spot& middle, const Spot& from, const Spot& to, float length) const {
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
