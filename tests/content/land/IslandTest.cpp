// Checks that the compiled island meets the requirements of the gameplay.
#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <sstream>

#include "BuildPaths.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/ground/LandFile.h"
#include "engine/ground/TriangleCells.h"
#include "engine/navigation/Navigation.h"

namespace {

const std::string kContent = sourceFolder() + "/content/";

// A named position on the map; the height is looked up in the terrain when needed.
struct Location {
  std::string name;
  float x, z;
};
std::ostream& operator<<(std::ostream& out, const Location& location) {
  return out << location.name << " at " << location.x << " " << location.z;
}

// A level rectangle for buildings: left and right are limits in x, low and high are limits in z,
// and height is that of its terrain.
struct Ground {
  std::string name;
  float left, right, low, high, height;
};

Vector3 cornerOf(const LandFile& land, uint32_t index) {
  const float* position = land.vertices[land.indices[index]].position;
  return {position[0], position[1], position[2]};
}

// Counts how many sides of the outline lie to the right of the point; an odd number means inside.
// In a square from 0 to 4, the point (1, 2) has one side to its right and (5, 2) has none. The y
// of an outline point holds z. An empty outline covers nothing.
bool covers(const std::vector<Vector2>& outline, float x, float z) {
  bool inside = false;
  for (size_t i = 0, last = outline.size() - 1; i < outline.size(); last = i++) {
    const Vector2 a = outline[i], b = outline[last];
    // The first comparison lets through only sides with ends on different sides of z. This skips
    // level sides, so the division is never by zero, and counts a shared corner once.
    if ((a.y > z) != (b.y > z) && x < (b.x - a.x) * (z - a.y) / (b.y - a.y) + a.x) inside = !inside;
  }
  return inside;
}

// Loads the compiled terrain and navigation mesh along with the source files they are compared
// with. Height and CanWalkTo answer the questions that the tests ask about positions.
class IslandTest : public testing::Test {
 protected:
  void SetUp() override {
    Resources::SetFolder(dataFolder());
    m_land = LandFile::Load("Land/Island.land");
    ASSERT_TRUE(m_land);
    ASSERT_TRUE(NavMesh::Load("Land/Island.walk"));
    std::vector<Vector3> corners;
    for (uint32_t i = 0; i < m_land->indices.size(); i++) {
      corners.push_back(cornerOf(*m_land, i));
      // Corners are stored once per index, so the index list simply counts up and triangle n
      // starts at corner 3n.
      m_indices.push_back(i);
    }
    m_cells = TriangleCells(corners, m_indices);
    // Building areas are read from the source, which makes them an independent measure for the
    // compiled terrain. The arguments follow the order of the fields of Ground.
    for (const SourceLine& line : readSourceFile(kContent + "land/Island.land"))
      if (line.word == "ground")
        m_grounds.push_back({line.arguments[0], line.Number(1, ""), line.Number(2, ""), line.Number(3, ""),
                             line.Number(4, ""), line.Number(5, "")});
    ReadLocations();
  }

  // Takes the children of the object called "Places". The first line in the body of each must hold
  // its position, of which the numbers 0 and 2 are x and z.
  void ReadLocations() {
    for (const SourceLine& root : readSourceFile(kContent + "Scenes/GameWorld.objects"))
      for (const SourceLine& part : root.body)
        if (part.word == "object" && part.arguments[0] == "Places")
          for (const SourceLine& location : part.body)
            m_locations[location.arguments[0]] = {location.arguments[0], location.body[0].Number(0, ""),
                                                  location.body[0].Number(2, "")};
  }

  // The terrain height at a position; `triangle` receives the index of the triangle there.
  float Height(float x, float z, uint32_t* triangle = nullptr) const {
    float height = -100;
    uint32_t met = 0;
    // The query looks down from a height of 40, so the terrain must stay below that.
    // TheTerrainMeshHasNoGapsOrOverlaps checks this.
    m_cells.FindBelow(x, 40, z, height, met);
    if (triangle) *triangle = met;
    return height;
  }
  bool CanWalkTo(Location location, float reach) const {
    std::vector<Vector3> path;
    const Location camp = m_locations.at("campCentre");
    // The target is raised to sea level where the terrain lies below it.
    const Vector3 from(camp.x, Height(camp.x, camp.z), camp.z),
        to(location.x, std::max(Height(location.x, location.z), 0.f), location.z);
    // Finding a path is not enough: its last point must also be closer to the target than `reach`.
    return NavMesh::FindPath(from, to, path) && distance(path.back(), to) < reach;
  }

  std::shared_ptr<const LandFile> m_land;
  std::vector<uint32_t> m_indices;
  TriangleCells m_cells;
  std::vector<Ground> m_grounds;
  std::map<std::string, Location> m_locations;
};

}  // namespace

TEST_F(IslandTest, TheTerrainMeshHasNoGapsOrOverlaps) {
  EXPECT_LE(m_land->indices.size() / 3, 12000u);
  double area = 0;
  // Sides are identified by the exact positions of their ends, not by vertex indices. Vertices
  // stored twice at one position still match, while the smallest difference counts as a gap.
  std::map<std::pair<std::array<float, 3>, std::array<float, 3>>, int> sides;
  for (uint32_t i = 0; i < m_land->indices.size(); i += 3) {
    const Vector3 corners[] = {cornerOf(*m_land, i), cornerOf(*m_land, i + 1), cornerOf(*m_land, i + 2)};
    // The y of the cross product is twice the area seen from above, and negative if the triangle
    // faces down. Vertical triangles give 0 and are allowed.
    const double doubled = double(glm::cross(corners[1] - corners[0], corners[2] - corners[0]).y);
    EXPECT_GE(doubled, 0) << "the triangle faces down";
    area += doubled / 2;
    for (int side = 0; side < 3; side++) {
      const Vector3 a = corners[side], b = corners[(side + 1) % 3];
      std::pair key{std::array{a.x, a.y, a.z}, std::array{b.x, b.y, b.z}};
      // Neighbouring triangles run along their common side in opposite directions, so the ends are
      // sorted to give both the same key.
      if (key.second < key.first) std::swap(key.first, key.second);
      sides[key]++;
    }
  }
  // As no triangle may face down, areas cannot cancel out: an overlap makes the sum larger than
  // the square and a hole makes it smaller.
  EXPECT_NEAR(area, LandFile::kSide * LandFile::kSide, .01) << "triangles overlap";
  const Vector2 low = LandFile::kCorner, high = low + LandFile::kSide;
  int open = 0;
  for (const auto& [side, count] : sides) {
    const auto& [a, b] = side;
    // A side is on the rim only if both ends lie on the same border of the square.
    const bool isRim =
        (a[0] == b[0] && (a[0] == low.x || a[0] == high.x)) || (a[2] == b[2] && (a[2] == low.y || a[2] == high.y));
    // Adds 1 for each side with the wrong number of triangles: one is expected on the rim and two
    // elsewhere.
    open += count != (isRim ? 1 : 2);
  }
  EXPECT_EQ(open, 0);
  EXPECT_LT(m_cells.GetHigh().y, 40) << "rays start at this height";
}

// Building footprints may touch the border of a building area, where its triangles meet those of the surrounding
// terrain. A height query on the border must return the height of the building area.
TEST_F(IslandTest, BuildingAreasAreLevelAndReachable) {
  std::vector<Vector3> corners;
  std::vector<uint32_t> buildable, wild;
  for (uint32_t i = 0; i < m_land->indices.size(); i++) {
    corners.push_back(cornerOf(*m_land, i));
    (m_land->buildable[i / 3] ? buildable : wild).push_back(i);
  }
  // Separate meshes make it possible to ask for both heights at a border position, where a single
  // query would return just one of them.
  const TriangleCells ground(corners, buildable), rest(corners, wild);
  ASSERT_EQ(m_grounds.size(), 7u);
  for (const Ground& area : m_grounds) {
    // Includes the borders. Steps of a quarter are exact in floating point, so they do not drift
    // past the far edge.
    for (float x = area.left; x <= area.right; x += .25f)
      for (float z = area.low; z <= area.high; z += .25f) {
        float height, beside;
        uint32_t triangle;
        ASSERT_TRUE(ground.FindBelow(x, 40, z, height, triangle)) << area.name << " " << x << " " << z;
        ASSERT_NEAR(height, area.height, .0001f) << area.name << " " << x << " " << z;
        // Looking down, the higher surface is met first, so the surrounding terrain must not rise
        // above the building area.
        if (rest.FindBelow(x, 40, z, beside, triangle)) {
          ASSERT_LE(beside, height) << area.name << " " << x << " " << z;
        }
      }
    // Tries nine points: the centre, and the corners and middles of the sides, moved in by 1 from
    // the border.
    for (float x : {area.left + 1, (area.left + area.right) / 2, area.right - 1})
      for (float z : {area.low + 1, (area.low + area.high) / 2, area.high - 1})
        EXPECT_TRUE(CanWalkTo({area.name, x, z}, .5f)) << area.name << " " << x << " " << z;
  }
}

TEST_F(IslandTest, EveryNamedLocationIsReachable) {
  // Places at sea must have terrain below sea level, and the others must be within reach on foot.
  // "tradingHorizon" is in neither group.
  std::vector<Location> ashore, atSea;
  for (const auto& [name, location] : m_locations)
    if (name == "fishingBoat" || name == "shoreWaypoint" || name == "boatHouseDock")
      atSea.push_back(location);
    else if (name != "tradingHorizon")
      ashore.push_back(location);
  std::ifstream world(kContent + "Levels/defaultWorld.json");
  std::stringstream text;
  text << world.rdbuf();
  const Json level = Json::Parse(text.str());
  const Json& buildings = level["Buildings"];
  ASSERT_GT(buildings.Size(), 0u);
  for (size_t i = 0; i < buildings.Size(); i++) {
    const Location location{buildings[i]["DatabaseID"].AsText(), buildings[i]["XPos"].AsFloat(),
                            buildings[i]["ZPos"].AsFloat()};
    (location.name.starts_with("FishingSpot") ? atSea : ashore).push_back(location);
  }
  for (const Location& location : atSea) EXPECT_LT(Height(location.x, location.z), 0) << location;
  for (const Location& location : ashore) EXPECT_TRUE(CanWalkTo(location, 1)) << location;
  // The terrain under the anglers must be between .2 and .6 high.
  for (const char* angler : {"angler1", "angler2", "angler3", "angler4", "angler5"})
    EXPECT_NEAR(Height(m_locations[angler].x, m_locations[angler].z), .4f, .2f) << angler;
}

TEST_F(IslandTest, NobodyWalksOnTheStreams) {
  int wet = 0;
  for (float x = -30; x < 5; x += .25f)
    for (float z = 0; z < 35; z += .25f) {
      constexpr float kDeep = .65f;  // on the ground map
      if (m_land->map.At(GroundMap::eStream, x, z) < kDeep) continue;
      wet++;
      const Vector3 water(x, Height(x, z), z);
      Vector3 bank;
      // Asks for the nearest walkable point to each position in deep water.
      ASSERT_TRUE(NavMesh::FindNearest(water, 50, NavMesh::kAnywhere, bank));
      // Compares only x and z. With the height included, a walkable point straight above or below
      // the water would seem to be away from it.
      EXPECT_GT(distance(Vector2(bank.x, bank.z), Vector2(x, z)), .1f) << x << " " << z;
    }
  // Fails if the scanned area no longer contains the streams, since the loop would then check
  // nothing.
  EXPECT_GT(wet, 100);
}

TEST_F(IslandTest, ABeachSurroundsTheIsland) {
  std::vector<Vector2> green;  // vertices that are not sand
  for (uint32_t i = 0; i < m_land->indices.size(); i++)
    if (m_land->vertices[m_land->indices[i]].cover != LandFile::eSand) {
      const Vector3 corner = cornerOf(*m_land, i);
      green.emplace_back(corner.x, corner.z);
    }
  std::vector<float> widths;
  for (float angle = 0; angle < 360; angle += 1) {  // moves from the open sea towards the centre until it reaches land
    const Vector2 out(std::cos(angle * kDegrees), std::sin(angle * kDegrees));
    // Starts 57 from the origin and moves inwards by .1 until the terrain is at least .02 high,
    // which is taken as the shoreline.
    float away = 57;
    while (away > 0 && Height(out.x * away, out.y * away) < .02f) away -= .1f;
    float width = 99;
    // The width of the beach is the distance from the shoreline to the nearest vertex that is not
    // sand, in any direction.
    for (const Vector2& corner : green) width = std::min(width, distance(corner, out * away));
    widths.push_back(width);
  }
  std::sort(widths.begin(), widths.end());
  // Of the 360 sorted widths, those at 18 and 342 are tested. This lets about one in twenty
  // directions be narrower and as many be wider, for example at rocks or bays.
  EXPECT_GT(widths[widths.size() / 20], 3.4f);
  EXPECT_LT(widths[widths.size() * 19 / 20], 8.8f);
}

TEST_F(IslandTest, FogCoversExactlyTheLockedBuildingAreas) {
  std::map<std::string, int> levels;
  for (const SourceLine& root : readSourceFile(kContent + "Scenes/GameWorld.objects"))
    for (const SourceLine& part : root.body)
      for (const SourceLine& patch : part.body)
        for (const SourceLine& component : patch.body)
          if (component.word == "FogOfWar") levels[patch.arguments[0]] = int(component.KeyNumber("m_UnlockXPLevel", 5));
  // With equal numbers, finding each locked area among the levels below also shows that no fog is
  // left over.
  ASSERT_EQ(levels.size(), m_land->lockedAreas.size());
  for (const LandFile::LockedArea& closed : m_land->lockedAreas) {
    EXPECT_EQ(levels[closed.name], closed.level) << closed.name;
    EXPECT_FALSE(closed.surface.empty() || closed.domes.empty()) << closed.name;
    // The comparison works both ways: an outline must cover every cell of the area with its name
    // and no cell of another.
    for (const Ground& ground : m_grounds)
      for (float x = ground.left + .5f; x < ground.right; x++)  // the middles of all cells
        for (float z = ground.low + .5f; z < ground.high; z++)
          ASSERT_EQ(covers(closed.outline, x, z), ground.name == closed.name)
              << closed.name << " over " << ground.name << " " << x << " " << z;
  }
}

TEST_F(IslandTest, SceneryKeepsBuildingAreasFreeAndStandsOnTheTerrain) {
  const Location camp = m_locations["campCentre"];
  for (const LandFile::SceneryItem& item : m_land->scenery) {
    const std::string& model = m_land->models[item.model];
    const Vector3 position = item.position;
    // Compares only the start of the name, so "tuft" also matches a model called "tuft2".
    const auto is = [&](std::initializer_list<const char*> names) {
      return std::any_of(names.begin(), names.end(), [&](const char* name) { return model.starts_with(name); });
    };
    EXPECT_GE(distance(Vector2(position.x, position.z), Vector2(camp.x, camp.z)), 6.4f) << model << " in the camp";
    // Small plants may stand on building areas, and gulls and falls are exempt from the height
    // check.
    const bool isSmall = is({"tuft", "flowers", "pinkflowers", "blueflowers"}), flies = is({"gull", "fall"});
    for (const Ground& ground : m_grounds) {
      const bool isOnIt =
          position.x > ground.left && position.x < ground.right && position.z > ground.low && position.z < ground.high;
      EXPECT_TRUE(isSmall || !isOnIt) << model << " on " << ground.name << " at " << position.x << " " << position.z;
    }
    // Over the sea the limit is measured from the surface: with the ground at -2, an item may be
    // up to .15 high. Items may be sunk to any depth.
    EXPECT_TRUE(flies || position.y <= std::max(Height(position.x, position.z), 0.f) + .15f) << model << " in the air";
    EXPECT_TRUE(Resources::LoadModel("Models/" + model)) << model;
  }
}
