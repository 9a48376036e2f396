/*
 * Checks paths and walking agents on the navigation mesh of the island while boxes are put on it,
 * moved and removed. A test changes scene objects, lets Frames carry the change into the mesh, and
 * then asks the mesh for paths or watches where an agent goes. A query made before Frames would
 * still see the old mesh. Scene, mesh and clock are shared static state, which the fixture sets up
 * for each test; it clears the scene and the mesh afterwards.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/base/Clock.h"
#include "engine/files/Resources.h"
#include "engine/navigation/NavMeshFile.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/Scenes.h"

namespace {

// Uses the game's island, which has a flat meadow around kCamp and sea beyond x = 60.
struct NavigationTest : testing::Test {
  static constexpr Vector3 kCamp{14.5f, 3.74f, 4.5f};

  void SetUp() override {
    // The folder comes first because the mesh is loaded by a relative path. If loading fails, the
    // assertion keeps the test body from running.
    Resources::SetFolder(dataFolder());
    ASSERT_TRUE(NavMesh::Load("Land/Island.walk"));
    Clock::SetManual(true);
  }
  void TearDown() override {
    Scenes::Clear();
    NavMesh::Clear();
  }

  // Places a box with full side lengths `size`, turned by `yaw` degrees. The scene owns the
  // object; the reference is valid until it is destroyed. The box blocks nothing before the next
  // call of Frames.
  static NavObstacle& Build(Vector3 position, Vector3 size, float yaw = 0) {
    SceneObject& house = Scenes::CreateObject("House");
    house.SetPosition(position);
    house.SetRotation(fromEuler(0, yaw, 0));
    auto& obstacle = house.AddComponent<NavObstacle>();
    obstacle.m_Size = size;
    return obstacle;
  }
  // Runs whole frames of Clock::kStep, 40 of which make a second. Objects step before the mesh
  // updates, so a box moved by the test is in the mesh after the frame.
  static void Frames(int count) {
    for (; count; count--) {
      Clock::BeginStep(Clock::kStep);
      Scenes::Step();
      NavMesh::Update();
      Scenes::EndFrame();
    }
  }
  // Adds up the straight pieces of the path, or returns -1 if there is none. FindPath also
  // succeeds with a path that stops short of its goal, so a small length alone does not prove an
  // arrival.
  static float Length(Vector3 from, Vector3 to) {
    std::vector<Vector3> path;
    float length = 0;
    if (!NavMesh::FindPath(from, to, path)) return -1;
    for (size_t i = 1; i < path.size(); i++) length += distance(path[i - 1], path[i]);
    return length;
  }
  // A blocked position is recognised by its distance to the nearest walkable point. In the middle
  // of a wall one unit thick, that point is at least half a unit away, far more than .05.
  static bool IsFree(Vector3 position) {
    Vector3 nearest;
    return NavMesh::FindNearest(position, 1, NavMesh::kAnywhere, nearest) && distance(position, nearest) < .05f;
  }
};

}  // namespace

TEST_F(NavigationTest, ObstaclesFollowTheirObjectsAndDisappearWithThem) {
  const Vector3 west = kCamp - Vector3(6, 0, 0), east = kCamp + Vector3(6, 0, 0);
  ASSERT_NEAR(Length(west, east), 12, .1f);
  // The wall is longer than a tile of the navigation mesh.
  for (float yaw : {0.f, 90.f, 180.f, 30.f}) {
    // At 90 degrees the sides are swapped, so that the turned wall still stands across the way
    // from west to east.
    NavObstacle& wall = Build(kCamp, {yaw == 90 ? 10.f : 1.f, 3, yaw == 90 ? 1.f : 10.f}, yaw);
    Frames(1);
    EXPECT_FALSE(IsFree(kCamp)) << yaw;
    // The way round the end of an upright wall is about 2 * sqrt(6² + 5²) = 15.6 long, and at 30
    // degrees about 15.1, against 12 straight ahead.
    EXPECT_GT(Length(west, east), 14) << yaw;
    wall.GetObject().SetPosition(kCamp + Vector3(0, 0, 12));
    Frames(1);
    EXPECT_NEAR(Length(west, east), 12, .1f) << "moved away, yaw " << yaw;
    wall.GetObject().SetPosition(kCamp);
    Frames(1);
    EXPECT_FALSE(IsFree(kCamp)) << yaw;
    wall.GetObject().SetActive(false);
    Frames(1);
    EXPECT_TRUE(IsFree(kCamp)) << "hidden, yaw " << yaw;
    // Shown again first, so that destroying it has to remove an obstacle that is in the mesh.
    wall.GetObject().SetActive(true);
    Frames(1);
    wall.GetObject().Destroy();
    Frames(1);
    EXPECT_NEAR(Length(west, east), 12, .1f) << "destroyed, yaw " << yaw;
  }
}

TEST_F(NavigationTest, GapsBetweenManyNewObstaclesStayPassable) {
  std::vector<Vector3> houses, gaps;
  for (int row = 0; row < 6; row++)
    for (int column = 0; column < 10; column++) {
      // Columns are 3.03 apart and houses 2.53 wide, which leaves gaps of .5. Their middles lie
      // half a column, 1.515, west of each house but the first in a row.
      const Vector3 position(1.3f + float(column) * 3.03f, 3.74f, -1 + float(row) * 3.51f);
      houses.push_back(position);
      Build(position, {2.53f, 3, 2.5f});
      if (column) gaps.push_back(position - Vector3(1.515f, 0, 0));
    }
  Frames(20);
  for (const Vector3& house : houses)
    for (float x : {-1.f, 0.f, 1.f})
      for (float z : {-1.f, 0.f, 1.f}) EXPECT_FALSE(IsFree(house + Vector3(x, 0, z)));
  for (const Vector3& gap : gaps) {  // half a unit wide
    // The straight way through the gap is 3.2 long. The upper limit rules out a detour round a
    // house.
    const float length = Length(gap - Vector3(0, 0, 1.6f), gap + Vector3(0, 0, 1.6f));
    EXPECT_GT(length, 3.1f);
    EXPECT_LT(length, 3.6f);
  }
}

TEST_F(NavigationTest, AgentsAvoidAnObstacleThatAppearsOnTheirPath) {
  SceneObject& walker = Scenes::CreateObject("Walker");
  auto& agent = walker.AddComponent<NavAgent>();
  walker.SetPosition(kCamp - Vector3(5, 0, 0));
  const Vector3 goal = kCamp + Vector3(5, 0, 0);
  agent.SetDestination(goal);
  // The path is not searched at once but during the following frames.
  EXPECT_TRUE(agent.IsPathPending());
  Frames(40);
  EXPECT_FALSE(agent.IsPathPending());
  EXPECT_NEAR(distance(walker.GetPosition(), kCamp - Vector3(4, 0, 0)), 0, .05f) << "one unit in a second";
  EXPECT_NEAR(glm::length(agent.GetVelocity()), 1, .01f);
  EXPECT_NEAR(distance(walker.GetForward(), kRight), 0, .01f) << "looks where it goes";

  Build(kCamp, {2, 3, 4});
  agent.m_Speed = 4;  // takes effect immediately
  float furthest = 0;
  // 160 frames are 4 seconds, enough for 16 units at speed 4. The way round the house takes about
  // 10.
  for (int frame = 0; frame < 160; frame++) {
    Frames(1);
    const Vector3 position = walker.GetPosition(), away = glm::abs(position - kCamp);
    EXPECT_FALSE(away.x < 1 && away.z < 2) << "inside the house";
    EXPECT_NEAR(position.y, 3.74f, .01f);
    furthest = std::max(furthest, away.z);
  }
  // The house reaches 2 units to either side, so the agent must have gone round a corner and not
  // through.
  EXPECT_GT(furthest, 2);
  EXPECT_NEAR(distance(walker.GetPosition(), goal), 0, .05f);
  EXPECT_EQ(agent.GetVelocity(), Vector3(0));
  EXPECT_EQ(agent.GetRemainingDistance(), 0);
}

// A villager's work and its home may each lie within a closed fence, with a house between them.
TEST_F(NavigationTest, AgentsThatMayCrossObstaclesDoSoOnlyWhereNoWayLeadsRound) {
  constexpr float kSide = 5, kThickness = .2f;
  const Vector3 home = kCamp - Vector3(6, 0, 0), work = kCamp + Vector3(6, 0, 0);
  std::vector<NavObstacle*> fences;
  for (const Vector3 middle : {home, work})
    for (const float side : {-kSide / 2, kSide / 2}) {
      // Each middle adds four fences in the order west, south or north, east and the opposite
      // side. The eastern fence of `work` therefore has index 6, which is used below.
      fences.push_back(&Build(middle + Vector3(side, 0, 0), {kThickness, 1, kSide}));
      fences.push_back(&Build(middle + Vector3(0, 0, side), {kSide, 1, kThickness}));
    }
  Build(kCamp, {2, 3, 4});
  Frames(1);

  SceneObject& walker = Scenes::CreateObject("Walker");
  auto& agent = walker.AddComponent<NavAgent>();
  agent.m_Speed = 4;
  float highest = 0;
  const auto walk = [&] {  // returns the distance covered
    walker.SetPosition(home);
    agent.SetDestination(work);
    float length = 0;
    highest = 0;
    for (int frame = 0; frame < 400; frame++) {
      const Vector3 before = walker.GetPosition(), away = glm::abs(before - kCamp);
      EXPECT_FALSE(away.x < 1 && away.z < 2) << "inside the house";
      highest = std::max(highest, before.y);
      Frames(1);
      // Climbing does not count, since just the horizontal way is measured.
      length += horizontalDistance(before, walker.GetPosition());
    }
    return length;
  };
  EXPECT_LT(walk(), kSide);
  EXPECT_LT(distance(walker.GetPosition(), home), kSide) << "an animal stays within its fence";
  EXPECT_NEAR(highest, kCamp.y, .01f);

  agent.m_CrossesObstacles = true;
  // Over both fences and round the house it is about 2 * sqrt(5² + 2²) + 2 = 12.8.
  EXPECT_LT(walk(), 14);
  EXPECT_NEAR(distance(walker.GetPosition(), work), 0, .05f);
  EXPECT_GT(highest, kCamp.y + .3f) << "steps over the fence, not through it";

  // With one side open, the way through it is taken, although it is longer.
  fences[6]->GetObject().SetActive(false);
  // The open side is the one farthest from `home`. The agent still climbs out of the first fence,
  // but then walks round the second one, which makes the way longer than 16.
  Frames(1);
  EXPECT_GT(walk(), 16);
  EXPECT_NEAR(distance(walker.GetPosition(), work), 0, .05f);
}

// Four houses without a gap between them.
TEST_F(NavigationTest, AgentsClimbOverTheThinnestHouseWhenHousesEncloseThem) {
  const Vector3 inside = kCamp, outside = kCamp + Vector3(12, 0, 0);
  // These two close the north and south. The eastern house is 4 thick and the western one 1.5, so
  // the cheapest crossing is in the west, although `outside` lies in the east.
  for (const float side : {-1.f, 1.f}) Build(kCamp + Vector3(0, 0, side * 4), {10, 3, 4});
  Build(kCamp + Vector3(4, 0, 0), {4, 3, 4});
  Build(kCamp - Vector3(3, 0, 0), {1.5f, 3, 4});
  Frames(1);
  for (const auto& [from, to] : {std::pair(inside, outside), std::pair(outside, inside)}) {
    std::vector<Vector3> path;
    // The search succeeds, but its path ends at the point closest to the goal that can be reached
    // on foot.
    ASSERT_TRUE(NavMesh::FindPath(from, to, path, false));
    EXPECT_GT(distance(path.back(), to), 1) << "animals stop";
    ASSERT_TRUE(NavMesh::FindPath(from, to, path, true));
    EXPECT_LT(distance(path.back(), to), .1f);
    const auto west = std::ranges::min(path, {}, &Vector3::x);
    EXPECT_LT(west.x, kCamp.x - 3.5f) << "through the thin house in the west";
  }
}

// The library links an edge to at most four polygons of the next tile. Here it meets more, at one position of the
// fences relative to the tiles.
TEST_F(NavigationTest, AgentsReachEveryGapBetweenFences) {
  constexpr int kFences = 7;
  // So many gaps can only be reached by crossing a fence.
  for (const auto& [spacing, mayCross] : {std::pair(.8f, true), std::pair(1.2f, false)}) {
    std::vector<SceneObject*> fences;
    for (int i = 0; i < kFences; i++) fences.push_back(&Build(kCamp, {2, 1, .2f}).GetObject());
    fences.push_back(&Build(kCamp, {.2f, 1, kFences * spacing}).GetObject());  // closes the gaps on one side
    // Shifts the whole row by one cell at a time through a full tile, so that each position
    // relative to the tile borders occurs once.
    for (int cell = 0; cell < NavMeshFile::kTileCells; cell++) {
      const Vector3 first = kCamp + Vector3(float(cell) * NavMeshFile::kCell, 0, 0);
      for (int i = 0; i < kFences; i++) fences[size_t(i)]->SetPosition(first + Vector3(0, 0, float(i) * spacing));
      // Stands at the eastern ends of the fences, in the middle of the row: at a spacing of .8
      // that is 6 * .8 / 2 = 2.4 from the first.
      fences.back()->SetPosition(first + Vector3(1, 0, (kFences - 1) * spacing / 2));
      Frames(2);
      for (int i = 1; i < kFences; i++) {
        // Gap i lies between the fences i - 1 and i, so the first is half a spacing from the first
        // fence.
        const Vector3 gap = first + Vector3(0, 0, (float(i) - .5f) * spacing);
        std::vector<Vector3> path;
        ASSERT_TRUE(NavMesh::FindPath(first - Vector3(3, 0, 0), gap, path, mayCross));
        EXPECT_LT(distance(path.back(), gap), .1f) << "gap " << i << " of " << spacing << " at cell " << cell;
      }
    }
    for (SceneObject* fence : fences) fence->Destroy();
    Frames(1);
  }
}

TEST_F(NavigationTest, AgentsInTheSeaStartOnTheBeachAndStayOnLand) {
  SceneObject& walker = Scenes::CreateObject("Sailor");
  auto& agent = walker.AddComponent<NavAgent>();
  walker.SetPosition({70, 0, 0});
  agent.m_Speed = 10;
  agent.SetDestination(kCamp);
  Frames(1);
  EXPECT_LT(walker.GetPosition().x, 60);
  for (int frame = 0; frame < 400; frame++) {
    EXPECT_GT(walker.GetPosition().y, 0);
    Frames(1);
  }
  EXPECT_NEAR(distance(walker.GetPosition(), kCamp), 0, .05f);

  // For a destination at sea, the agent walks to the nearest shore.
  agent.SetDestination({70, 0, 0});
  Frames(600);
  EXPECT_GT(walker.GetPosition().x, 45);
  EXPECT_GT(walker.GetPosition().y, 0);

  Vector3 nearest(1, 2, 3);
  // The search reaches from x = 90 to 80 at most, and the land ends before 60.
  EXPECT_FALSE(NavMesh::FindNearest({90, 0, 0}, 10, NavMesh::kAnywhere, nearest));
  EXPECT_EQ(nearest, Vector3(1, 2, 3)) << "unchanged when nothing is found";
}
