// Measures path finding on the island, moving an obstacle, and one step of 35 walkers. The references are direct calls
// of Detour, its tile cache and its crowd.
#include <cmath>
#include <cstdlib>
#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCache.h>

#include "BuildPaths.h"
#include "Race.h"
#include "engine/base/Clock.h"
#include "engine/base/Noise.h"
#include "engine/files/Files.h"
#include "engine/navigation/NavLayerCompressor.h"
#include "engine/navigation/NavMeshFile.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/Scenes.h"

namespace {

constexpr int kHouses = 200, kWalkers = 35;
constexpr int kStepsPerTarget = 23;  // until the next walker gets a new target; each walks for about 20 seconds

NavMeshFile readIsland() {
  NavMeshFile file;
  if (!file.Read(files::read(dataFolder() + "/Land/Island.walk").value_or(""))) std::abort();
  return file;
}

// ---- the reference ----

struct Memory : dtTileCacheAlloc {
  std::vector<uint8_t> bytes = std::vector<uint8_t>(1 << 20);
  size_t used = 0;
  void reset() override { used = 0; }
  void* alloc(size_t size) override {
    const size_t at = used;
    used += (size + 15) & ~size_t(15);
    return used <= bytes.size() ? &bytes[at] : nullptr;
  }
  void free(void*) override {}
};

struct Marker : dtTileCacheMeshProcess {
  void process(dtNavMeshCreateParams* tile, uint8_t* areas, uint16_t* flags) override {
    std::fill(areas, areas + tile->polyCount, uint8_t(0));
    std::fill(flags, flags + tile->polyCount, uint16_t(1));
  }
};

struct BareMesh {
  NavMeshFile file = readIsland();
  NavLayerCompressor packing;
  Memory memory;
  Marker marker;
  dtTileCache* cache = dtAllocTileCache();
  dtNavMesh* mesh = dtAllocNavMesh();
  dtNavMeshQuery* query = dtAllocNavMeshQuery();
  dtQueryFilter filter;

  BareMesh() {
    dtTileCacheParams tiles{};
    std::copy(&file.corner.x, &file.corner.x + 3, tiles.orig);
    tiles.cs = NavMeshFile::kCell, tiles.ch = NavMeshFile::kCellHeight,
    tiles.width = tiles.height = NavMeshFile::kTileCells;
    tiles.walkableHeight = 2, tiles.walkableRadius = NavMeshFile::kRadius, tiles.walkableClimb = NavMeshFile::kClimb;
    tiles.maxSimplificationError = .5f, tiles.maxTiles = int(file.layers.size()), tiles.maxObstacles = 2048;
    dtNavMeshParams polygons{};
    std::copy(tiles.orig, tiles.orig + 3, polygons.orig);
    polygons.tileWidth = polygons.tileHeight = NavMeshFile::kTile;
    polygons.maxTiles = 4096, polygons.maxPolys = 1024;
    cache->init(&tiles, &memory, &packing, &marker);
    mesh->init(&polygons);
    query->init(mesh, 8192);
    for (std::string& layer : file.layers) {
      dtCompressedTileRef tile = 0;
      cache->addTile(reinterpret_cast<uint8_t*>(layer.data()), int(layer.size()), 0, &tile);
      cache->buildNavMeshTile(tile, mesh);
    }
  }
  ~BareMesh() {
    dtFreeNavMeshQuery(query);
    dtFreeNavMesh(mesh);
    dtFreeTileCache(cache);
  }
  void Settle() {
    for (bool isCurrent = false; !isCurrent;) cache->update(0, mesh, &isCurrent);
  }
  dtObstacleRef Add(Vector3 middle, Vector3 size) {
    const Vector3 low = middle - size * .5f - NavMeshFile::kRadius, high = middle + size * .5f + NavMeshFile::kRadius;
    dtObstacleRef hole = 0;
    cache->addBoxObstacle(&low.x, &high.x, &hole);
    return hole;
  }
  int FindPath(Vector3 from, Vector3 to, Vector3* corners) {
    const float box[3] = {.5f, 4, .5f};
    dtPolyRef first = 0, last = 0, polygons[1024];
    Vector3 start, end;
    int count = 0, found = 0;
    query->findNearestPoly(&from.x, box, &filter, &first, &start.x);
    query->findNearestPoly(&to.x, box, &filter, &last, &end.x);
    query->findPath(first, last, &start.x, &end.x, &filter, polygons, &count, 1024);
    query->findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &found, 256);
    return found;
  }
};

// ---- the same village for both ----

const Vector3 kHouse(2.5f, 3, 3);
Vector3 positionOf(int house) { return {-1 + float(house % 10) * 3.5f, 3.74f, -30 + float(house / 10) * 3.6f}; }

struct Village {
  BareMesh bare;
  std::vector<NavObstacle*> obstacles;
  std::vector<dtObstacleRef> holes;

  Village() {
    if (!NavMesh::Use(readIsland())) std::abort();
    Clock::SetManual(true);
    for (int i = 0; i < kHouses; i++) {
      SceneObject& house = Scenes::CreateObject("House");
      house.SetPosition(positionOf(i));
      obstacles.push_back(&house.AddComponent<NavObstacle>());
      obstacles.back()->m_Size = kHouse;
      holes.push_back(bare.Add(positionOf(i), kHouse));
      bare.Settle();
      NavMesh::Update();
    }
  }
  ~Village() {
    Scenes::Clear();
    NavMesh::Clear();
  }
};

Vector3 anywhere(RandomSequence& random) {
  for (;;) {
    const float z = random.Between(-30, 35), x = random.Between(-35, 45);
    Vector3 nearest;
    if (NavMesh::FindNearest({x, 4, z}, 3, NavMesh::kAnywhere, nearest)) return nearest;
  }
}

void FindPath(benchmark::State& state) {
  Village village;
  RandomSequence random(5);
  std::vector<std::pair<Vector3, Vector3>> trips;
  for (int i = 0; i < 200; i++) {
    const Vector3 to = anywhere(random), from = anywhere(random);
    trips.emplace_back(from, to);
  }
  std::vector<Vector3> corners(256);
  race(
      state, 1.1,
      [&] {
        for (const auto& [from, to] : trips) NavMesh::FindPath(from, to, corners);
      },
      [&] {
        static Vector3 bare[256];
        for (const auto& [from, to] : trips) benchmark::DoNotOptimize(village.bare.FindPath(from, to, bare));
      });
}
BENCHMARK(FindPath)->UseManualTime();

// Moves a house, and updates the navigation mesh.
void MoveHouse(benchmark::State& state) {
  Village village;
  int ours = 0, theirs = 0;
  const auto away = [](int turn) {
    return positionOf(turn * 37 % kHouses) + Vector3(turn / kHouses % 2 ? 0 : .4f, 0, 0);
  };
  race(
      state, 1.2,
      [&] {
        village.obstacles[size_t(ours * 37 % kHouses)]->GetObject().SetPosition(away(ours));
        NavMesh::Update();
        ours++;
      },
      [&] {
        dtObstacleRef& hole = village.holes[size_t(theirs * 37 % kHouses)];
        village.bare.cache->removeObstacle(hole);
        hole = village.bare.Add(away(theirs++), kHouse);
        village.bare.Settle();
      });
}
BENCHMARK(MoveHouse)->UseManualTime();

void WalkOneStep(benchmark::State& state) {
  Village village;
  RandomSequence random(6);
  dtCrowd* crowd = dtAllocCrowd();
  crowd->init(64, NavMeshFile::kRadius, village.bare.mesh);
  dtCrowdAgentParams settings{};
  settings.radius = NavMeshFile::kRadius, settings.height = 2, settings.maxAcceleration = 1e6f, settings.maxSpeed = 1;
  settings.collisionQueryRange = 1.2f, settings.pathOptimizationRange = 3, settings.obstacleAvoidanceType = 3;
  settings.updateFlags =
      DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
  std::vector<NavAgent*> walkers;
  std::vector<int> theirs;
  for (int i = 0; i < kWalkers; i++) {
    const Vector3 position = anywhere(random);
    SceneObject& walker = Scenes::CreateObject("Walker");
    walker.SetPosition(position);
    walkers.push_back(&walker.AddComponent<NavAgent>());
    theirs.push_back(crowd->addAgent(&position.x, &settings));
  }
  int frame = 0;
  const auto send = [&](int walker) {
    const Vector3 goal = anywhere(random);
    walkers[size_t(walker)]->SetDestination(goal);
    const float box[3] = {.5f, 4, .5f};
    dtPolyRef polygon = 0;
    Vector3 nearest;
    village.bare.query->findNearestPoly(&goal.x, box, &village.bare.filter, &polygon, &nearest.x);
    if (polygon) crowd->requestMoveTarget(theirs[size_t(walker)], polygon, &nearest.x);
  };
  for (int i = 0; i < kWalkers; i++) send(i);
  race(
      state, .05,
      [&] {
        for (NavAgent* walker : walkers) walker->OnStep();
      },
      [&] {
        if (++frame % kStepsPerTarget == 0) send(frame / kStepsPerTarget % kWalkers);
        Clock::BeginStep(Clock::kStep);
        crowd->update(Clock::kStep, nullptr);
      });
  dtFreeCrowd(crowd);
}
BENCHMARK(WalkOneStep)->UseManualTime();

}  // namespace
