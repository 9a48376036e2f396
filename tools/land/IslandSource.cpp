/*
 * Reads the source file of an island into plain structs and rejects bad input with a SourceError.
 * Read goes through the top-level lines in order and hands those with a body to a reader of their
 * own. The order matters for tiers, which can only hold grounds that were read before them. Checks
 * that concern the whole island, and the choice of which tiers are banks, wait until the last line
 * has been read.
 */
#include "IslandSource.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "Curves.h"
#include "engine/base/KnownKeys.h"
#include "engine/base/SourceLines.h"

constexpr float kBankHeight = 1.3f;  // units; lower cliffs have one band of rock instead of two

float Ground::Distance(float x, float z) const {
  // On either axis at most one of the differences is positive. From x = 13 to a ground between 0
  // and 10 the distance is 3, if z is inside.
  return glm::length(Vector2(std::max({left - x, x - right, 0.f}), std::max({low - z, z - high, 0.f})));
}

static std::vector<Vector2> readPoints(const SourceLine& line, size_t from) {
  // Demands at least two points and an even count of numbers. Routes start at 1, after their
  // width.
  if (line.arguments.size() < from + 4 || (line.arguments.size() - from) % 2)
    throw SourceError(line, "expected points as pairs of x and z");
  std::vector<Vector2> points;
  for (size_t i = from; i < line.arguments.size(); i += 2)
    points.emplace_back(line.Number(i, "x"), line.Number(i + 1, "z"));
  return points;
}

static Circle readCircle(const SourceLine& line) {
  return {{line.Number(0, "x"), line.Number(1, "z")}, line.Number(2, "radius"), line.word == "cut"};
}

static Ground readGround(const SourceLine& line) {
  const Ground ground{line.Argument(0, "name"), line.Number(1, "x0"), line.Number(2, "x1"),
                      line.Number(3, "z0"),     line.Number(4, "z1"), line.Number(5, "height")};
  // The height is left out, because only the edges lie on the building grid.
  for (float edge : {ground.left, ground.right, ground.low, ground.high})
    if (edge != std::round(edge)) throw SourceError(line, "the edges of a ground must be whole numbers");
  if (ground.left >= ground.right || ground.low >= ground.high) throw SourceError(line, "the ground has no size");
  return ground;
}

static Tier readTier(const SourceLine& line, const std::vector<Ground>& grounds) {
  Tier tier;
  tier.name = line.Argument(0, "name"), tier.height = line.Number(1, "height");
  tier.rough = line.KeyNumber("rough", 1);
  // minBeach comes first, because it is passed on as the default for maxBeach.
  tier.minBeach = line.KeyNumber("beach", 5), tier.maxBeach = line.KeyNumber("beach", tier.minBeach, 1);
  for (const SourceLine& part : line.body) {
    if (part.word == "add" || part.word == "cut") {
      tier.circles.push_back(readCircle(part));
    } else if (part.word == "ramp") {
      tier.ramps.push_back(
          {{part.Number(0, "x"), part.Number(1, "z")}, part.Number(2, "radius"), part.Number(3, "width")});
    } else if (part.word == "hold") {
      const auto held =
          std::find_if(grounds.begin(), grounds.end(), [&](auto& g) { return g.name == part.Argument(0, "ground"); });
      if (held == grounds.end())
        throw SourceError(part, "there is no ground " + part.arguments[0] + " above this line");
      // An index stays valid when the list of grounds grows later, where a pointer might not.
      tier.holds.push_back(size_t(held - grounds.begin()));
    } else {
      throw SourceError(part, "expected add, cut, ramp or hold, not " + part.word);
    }
  }
  return tier;
}

static void readCoast(const SourceLine& line, IslandSource& island) {
  island.coastRough = line.KeyNumber("rough", 1);
  for (const SourceLine& part : line.body) {
    // A further "through" line replaces the curve, while circles add up.
    if (part.word == "through")
      island.coast = curveThrough(readPoints(part, 0));
    else if (part.word == "add" || part.word == "cut")
      island.coves.push_back(readCircle(part));
    else
      throw SourceError(part, "expected through, add or cut, not " + part.word);
  }
}

static ClosedLand readClosed(const SourceLine& line) {
  ClosedLand closed{line.Argument(0, "name"), int(line.KeyNumber("level", 0)), {}};
  for (const SourceLine& part : line.body)
    if (part.word == "outline") closed.outline = readPoints(part, 0);
  // Also catches an outline line that is absent, since the list is then still empty, and one of
  // only two points, which readPoints accepts.
  if (closed.outline.size() < 3) throw SourceError(line, closed.name + " has no outline");
  // The triangles are only a test here; addClosedLand computes them again for the file.
  if (triangulateCurve(closed.outline).empty())
    throw SourceError(line, "the outline of " + closed.name + " crosses itself");
  return closed;
}

static void checkKeys(const SourceLine& line) {
  static const std::map<std::string, std::vector<std::string>> keys = {
      {"coast", {"rough"}}, {"tier", {"rough", "beach"}}, {"closed", {"level"}}};
  const auto known = keys.find(line.word);
  // Words that are not in the table may have no keys.
  allowOnly(line, known == keys.end() ? std::vector<std::string>() : known->second);
  // The lines of a body follow the same rules, at any depth.
  for (const SourceLine& part : line.body) checkKeys(part);
}

IslandSource IslandSource::Read(const std::string& path) {
  IslandSource island;
  for (const SourceLine& line : readSourceFile(path)) {
    if (line.word == "seed")
      island.seed = uint32_t(line.Number(0, "number"));
    else if (line.word == "coast")
      readCoast(line, island);
    else if (line.word == "ground")
      island.grounds.push_back(readGround(line));
    else if (line.word == "tier")
      island.tiers.push_back(readTier(line, island.grounds));
    else if (line.word == "path")
      island.paths.push_back({line.Number(0, "width"), roundCorners(readPoints(line, 1))});
    else if (line.word == "river")
      island.rivers.push_back({line.Number(0, "width"), roundCorners(readPoints(line, 1))});
    else if (line.word == "pond")
      island.ponds.push_back({{line.Number(0, "x"), line.Number(1, "z")}, line.Number(2, "radius")});
    else if (line.word == "closed")
      island.closed.push_back(readClosed(line));
    else
      throw SourceError(line, "unknown word " + line.word);
    // Comes after the branches, so an unknown word is reported before its keys are.
    checkKeys(line);
  }
  // These errors belong to no single line, so they give 0 as the line.
  if (island.coast.empty()) throw SourceError(path, 0, "the island has no coast");
  if (island.grounds.empty()) throw SourceError(path, 0, "the island has no ground");
  if (island.tiers.empty() || island.tiers.size() > kMaxTiers) throw SourceError(path, 0, "an island has 1 to 6 tiers");
  // Needs the complete list, because a ground may follow the tiers in the file. The list is not
  // empty, as checked above, so the iterator can be dereferenced.
  const auto lowest = std::min_element(island.grounds.begin(), island.grounds.end(),
                                       [](auto& a, auto& b) { return a.height < b.height; });
  // Skips the first tier, which does not use its own height. With the lowest ground at .5, a tier
  // at 1.6 is a bank and one at 2 is not.
  for (size_t i = 1; i < island.tiers.size(); i++)
    island.tiers[i].isBank = island.tiers[i].height - lowest->height < kBankHeight;
  return island;
}
