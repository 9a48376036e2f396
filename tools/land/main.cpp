// Compiles an island:  land SOURCE.land PALETTE DATA
// It also reads SOURCE.scenery. It writes Land/SOURCE.land (terrain, fog of war and scenery), Land/SOURCE.walk
// (navigation mesh) and Models/fall_N.model (waterfalls) to the data folder.
#include <cstdio>
#include <exception>
#include <filesystem>

#include "GroundMapBuilder.h"
#include "LandBuilder.h"
#include "NavMeshBaker.h"
#include "Scenery.h"
#include "ToolFiles.h"
#include "Waterfalls.h"

namespace fs = std::filesystem;

// Adds the waterfalls, with a rock on either side.
static void addWaterfalls(const std::vector<Waterfall>& falls, const Island& island, const fs::path& data,
                          Scenery& scenery) {
  int number = 0;
  for (const Waterfall& fall : falls) {
    // The number in the file name must match the one passed to Put, so it is raised only at its
    // second use.
    writeCompiled(data / "Models" / ("fall_" + std::to_string(number) + ".model"), fall.model.Write());
    scenery.Put("fall", number++, fall.position, 0, 1);
    for (int side : {-1, 1}) {
      // The length of across is half the river's width, so each rock is centred a quarter of that
      // beyond the water's edge.
      const Vector3 stone = fall.foot + fall.across * (1.25f * float(side));
      scenery.Put("rocks", side > 0, {stone.x, island.Height(stone.x, stone.z) - .1f, stone.z}, float(side) * 70, .42f);
    }
  }
}

// The order matters: the scenery needs the finished ground map, the feet of the falls are reserved
// before the .scenery file is read, and models, items and obstacles are fetched only after the
// falls and their rocks were added.
static void make(const fs::path& source, const std::string& paletteFile, const fs::path& data) {
  Palette palette;
  palette.Load(paletteFile);
  const Island island(source, palette);
  LandFile file;
  file.map = buildGroundMap(island);
  addLand(island, file);
  addClosedLand(island, file);
  Scenery scenery(island, file.map);
  const std::vector<Waterfall> falls = findWaterfalls(island, palette);
  for (const Waterfall& fall : falls) scenery.Reserve({fall.foot.x, fall.foot.z}, 1.6f);
  scenery.Read(fs::path(source).replace_extension(".scenery"));
  addWaterfalls(falls, island, data, scenery);
  file.models = scenery.GetModels();
  file.scenery = scenery.GetItems();
  // The endings are appended as text below, so a dot within the name survives: a.b.land gives
  // a.b.land and a.b.walk.
  const fs::path target = data / "Land" / source.stem();
  writeCompiled(target.string() + ".land", file.Write());
  writeCompiled(target.string() + ".walk", bakeNavMesh(island, file.map, scenery.GetObstacles()).Write());
}

// Returns 2 for a wrong number of arguments, 1 after an exception, whose text goes to stderr, and
// 0 otherwise.
int main(int count, char** arguments) {
  if (count != 4) {
    std::fprintf(stderr, "usage: %s SOURCE.land PALETTE DATA\n", arguments[0]);
    return 2;
  }
  try {
    make(arguments[1], arguments[2], arguments[3]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
