/*
 * Reads scenery lines one by one and turns them into placed items, model names and obstacles. A
 * line sets its own random sequence and season mask, then declares a kind, blocks an area, places
 * one item or scatters many over a disc. Scattered items must pass tests against the island, the
 * map and the areas occupied so far, so the order of lines matters: a kind must stand above its
 * first use, and a blocked area only holds off what later lines scatter. Every item ends in Put,
 * which numbers its model and stamps it with the current season mask.
 */
#include "Scenery.h"

#include <algorithm>
#include <cmath>

#include "Curves.h"
#include "engine/base/KnownKeys.h"
#include "engine/base/Text.h"

// The index of a name is its bit in the season mask: autumn, at index 2, is 1 << 2 = 4.
constexpr const char* kSeasonNames[] = {"spring", "summer", "autumn", "winter"};
constexpr int kMaxAttempts = 14;  // to find a free position for one item
constexpr float kSolidGap = .3f;  // units; items with a smaller gap may overlap
constexpr float kFullCircle = 2 * kPi;

void Scenery::Read(const std::string& sourceFile) {
  uint32_t number = 0;
  for (const SourceLine& line : readSourceFile(sourceFile)) {
    // The seed depends only on the line's position (977, 1954 and so on). Editing a line leaves
    // the seeds of the others alone, while inserting one reseeds all lines below it.
    RandomSequence random(++number * 977);
    // Guards add up from 0: spring and autumn together give 1 | 4 = 5.
    m_seasons = line.guards.empty() ? LandFile::kAllSeasons : 0;
    for (const std::string& guard : line.guards) {
      const auto season = std::find(std::begin(kSeasonNames), std::end(kSeasonNames), guard);
      if (season == std::end(kSeasonNames)) throw SourceError(line, "there is no season " + guard);
      m_seasons |= 1u << (season - kSeasonNames);
    }
    ReadLine(line, random);
  }
  m_seasons = LandFile::kAllSeasons;
}

void Scenery::ReadLine(const SourceLine& line, RandomSequence& random) {
  const float yaw = line.KeyNumber("yaw", 0), size = line.KeyNumber("size", 1);
  const int look = int(line.KeyNumber("look", 0));
  if (line.word == "kind") {
    allowOnly(line, {"looks", "stem", "stone"});
    m_kinds[line.Argument(0, "name")] = {int(line.KeyNumber("looks", 1)), line.KeyNumber("stem", 0),
                                         line.KeyNumber("stone", 0) > 0};
  } else if (line.word == "free") {
    allowOnly(line, {});
    Reserve({line.Number(0, "x"), line.Number(1, "z")}, line.Number(2, "radius"));
  } else if (line.word == "put") {
    allowOnly(line, {"yaw", "size", "look"});
    const std::string& kind = line.Argument(0, "name");
    // Called for its error alone, since Put would silently create an unknown kind through
    // operator[].
    FindKind(kind, line);
    const float x = line.Number(1, "x"), z = line.Number(2, "z");
    Put(kind, look, {x, m_island.Height(x, z), z}, yaw, size);
    // The item itself is not tested for free space. It blocks a square of one unit for the lines
    // below it.
    m_occupied.push_back({{x, z}, .5f});
  } else if (line.word == "float") {
    allowOnly(line, {"yaw", "size", "look"});
    const std::string& kind = line.Argument(0, "name");
    FindKind(kind, line);
    Put(kind, look, {line.Number(1, "x"), line.Number(2, "y"), line.Number(3, "z")}, yaw, size);
  } else if (line.word == "grow") {
    Scatter(line, random);
  } else if (line.word == "lawn") {
    ScatterLawn(line, random);
  } else {
    throw SourceError(line, "unknown word " + line.word);
  }
}

const Scenery::SceneryKind& Scenery::FindKind(const std::string& name, const SourceLine& line) const {
  const auto found = m_kinds.find(name);
  if (found == m_kinds.end()) throw SourceError(line, "there is no kind " + name + " above this line");
  return found->second;
}

std::vector<std::string> Scenery::ReadKinds(const std::string& list, const SourceLine& line) const {
  const std::vector<std::string_view> names = split(list, ',');
  // Names listed twice stay in twice and are drawn twice as often, because the callers pick by
  // index.
  const std::vector<std::string> kinds(names.begin(), names.end());
  for (const std::string& kind : kinds) FindKind(kind, line);
  return kinds;
}

// ---- where things may stand ----

bool Scenery::IsFree(Vector2 position, float radius) const {
  // Areas are squares, so the larger of the two axis distances counts. With half .5 and radius
  // .55, a position 1 unit away on both axes is still blocked; one 1.05 away on either axis is
  // free.
  return std::none_of(m_occupied.begin(), m_occupied.end(), [&](const OccupiedArea& area) {
    const Vector2 away = glm::abs(position - area.middle);
    return std::max(away.x, away.y) < area.half + radius;
  });
}

// Whether there is no cliff within this radius.
bool Scenery::IsLevel(Vector2 position, float radius) const {
  const float height = m_island.Height(position.x, position.y);
  // Compares the middle with six points on the circle, not with the land between them. A radius of
  // .55 allows a difference of .44 units, up or down.
  for (float angle = 0; angle < 6.2f; angle += 1.05f) {
    const float there = m_island.Height(position.x + std::cos(angle) * radius, position.y + std::sin(angle) * radius);
    if (std::abs(there - height) > radius * .8f) return false;
  }
  return true;
}

// Whether an area touches a building ground, which must stay free.
bool Scenery::IsOnGround(Vector2 position, float radius) const {
  for (float angle = 0; angle < 6.2f; angle += .785f)
    if (m_island.IsBuildable(position.x + std::cos(angle) * radius, position.y + std::sin(angle) * radius)) return true;
  return m_island.IsBuildable(position.x, position.y);
}

bool Scenery::IsOnPathOrStream(Vector2 position, float maxPath, float maxStream) const {
  return m_map.At(GroundMap::ePath, position.x, position.y) > maxPath ||
         m_map.At(GroundMap::eStream, position.x, position.y) > maxStream;
}

// Returns the index of the first closed area that holds the position, or -1 for none. Places
// within the thin border count as outside.
int Scenery::FindClouds(Vector2 position) const {
  constexpr float kThinBorder = 2;  // units
  const auto& closed = m_island.GetSource().closed;
  for (size_t i = 0; i < closed.size(); i++)
    if (isInside(closed[i].outline, position) && distanceToLine(closed[i].outline, true, position) > kThinBorder)
      return int(i);
  return -1;
}

// ---- planting ----

void Scenery::Scatter(const SourceLine& line, RandomSequence& random) {
  // An item that finds no place in kMaxAttempts tries is dropped, so a crowded disc ends up with
  // fewer than the count asked for.
  allowOnly(line, {"gap", "size", "on"});
  const auto kinds = ReadKinds(line.Argument(0, "kinds"), line);
  const Vector2 middle(line.Number(1, "x"), line.Number(2, "z"));
  const float radius = line.Number(3, "radius"), gap = line.KeyNumber("gap", 1.1f);
  const float smallest = line.KeyNumber("size", .85f), largest = line.KeyNumber("size", 1.2f, 1);
  const std::string on = line.Get("on", "grass");
  if (on != "grass" && on != "sand" && on != "water")
    throw SourceError(line, "expected on=grass, on=sand or on=water, not on=" + on);

  const auto suits = [&](Vector2 position) {
    const float shore = m_island.Shore(position.x, position.y);
    if (IsOnGround(position, gap * .35f)) return false;
    // In water only the distance from the shore and the building grounds matter; cover, paths and
    // slope are not asked.
    if (on == "water") return shore < -.5f && shore > -4;
    const bool isSand = on == "sand";
    if (m_island.CoverAt(position.x, position.y) != (isSand ? Island::eSand : Island::eGrass) ||
        (isSand && shore < .9f))
      return false;
    return !IsOnPathOrStream(position, .46f, .44f) && IsLevel(position, isSand ? std::max(.35f, gap * .45f) : .55f);
  };
  for (int left = int(line.Number(4, "count")); left > 0; left--)
    for (int attempt = 0; attempt < kMaxAttempts; attempt++) {
      // The root spreads positions evenly over the disc: a draw of .25 lands at half the radius,
      // and the inner half holds a quarter of the area.
      const float round = random.Unit() * kFullCircle, out = std::sqrt(random.Unit()) * radius;
      const Vector2 position = middle + Vector2(std::cos(round), std::sin(round)) * out;
      // Half the gap here and half in the stored area keep two items of one line a full gap apart
      // on at least one axis.
      if (!suits(position) || !IsFree(position, gap * .5f)) continue;
      const std::string& kind = kinds[size_t(random.Below(int(kinds.size())))];
      const float height = on == "water" ? .02f : m_island.Height(position.x, position.y);
      Place(kind, {position.x, height, position.y}, random.Between(smallest, largest), random);
      // Items with a tiny gap leave no area behind. They still avoid the areas of others.
      if (gap > kSolidGap) m_occupied.push_back({position, gap * .5f});
      break;
    }
}

// Grass and flowers grow in patches, which follow a noise texture.
void Scenery::ScatterLawn(const SourceLine& line, RandomSequence& random) {
  allowOnly(line, {"of"});
  const float density = line.Number(0, "density"), radius = line.Number(3, "radius");
  const Vector2 middle(line.Number(1, "x"), line.Number(2, "z"));
  const auto kinds = ReadKinds(line.Get("of"), line);
  // Counts tries, not plants: radius 5 and density 2 give 157 tries, and a failed one is not
  // repeated. Lawn plants block nothing for later lines.
  for (int left = int(radius * radius * kPi * density); left > 0; left--) {
    const float round = random.Unit() * kFullCircle, out = std::sqrt(random.Unit()) * radius;
    const Vector2 position = middle + Vector2(std::cos(round), std::sin(round)) * out;
    if (m_island.CoverAt(position.x, position.y) != Island::eGrass || IsOnPathOrStream(position, .49f, .52f) ||
        !IsFree(position, .02f))
      continue;
    const float drift = smoothStep(.36f, .62f, fractalNoise(position.x * .16f, position.y * .16f, 77, 2));
    // A drift of .5 keeps about 60 percent of the plants; from about .83 upwards the noise rejects
    // none.
    if (random.Unit() > drift * 1.2f || !IsLevel(position, .35f)) continue;
    const std::string& kind = kinds[size_t(random.Below(int(kinds.size())))];
    Place(kind, {position.x, m_island.Height(position.x, position.y), position.y}, random.Between(.7f, 1.25f), random);
  }
}

// Adds the random look, turn and tint to an item. The kind must have passed FindKind before.
void Scenery::Place(const std::string& kind, Vector3 position, float size, RandomSequence& random) {
  const SceneryKind& what = m_kinds[kind];
  const int look = random.Below(what.looks);
  Put(kind, look, position, random.Unit() * 360, size);
  // Relies on Put having appended exactly one item.
  m_items.back().tone = random.SignedUnit() * .06f;
  // Stone skips this draw, so turning a kind into stone shifts the later draws of its line.
  m_items.back().warmth = what.isStone ? 0 : random.SignedUnit();
}

void Scenery::Put(const std::string& kind, int look, Vector3 position, float yaw, float size) {
  const std::string model = kind + "_" + std::to_string(look);
  const auto known = std::find(m_models.begin(), m_models.end(), model);
  // Taken before push_back, which may invalidate the iterator. For a new model this is the old
  // size, and so the index it is about to get.
  const uint32_t number = uint32_t(known - m_models.begin());
  if (known == m_models.end()) m_models.push_back(model);
  m_items.push_back({number, m_seasons, FindClouds({position.x, position.z}), position, yaw, size, 0, 0});
  // The obstacle grows with the item: stem .4 at size 1.5 blocks a radius of .6. It carries no
  // season, so it stands all year even if the item does not.
  if (const float stem = m_kinds[kind].stem; stem > 0) m_obstacles.push_back({position, stem * size});
}
