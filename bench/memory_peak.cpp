// Measures the peak memory of a village of 800 buildings in which every page has been opened. The reference is an
// empty window. Then it checks that memory does not grow during half an hour of play.
#include <benchmark/benchmark.h>
#include <fstream>
#include <map>
#include <sys/resource.h>

#include "Island.h"
#include "OwnProcess.h"
#include "Screens.h"
#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGameFormat.h"

namespace {

constexpr double kMegabyte = 1 << 20;

double peakMemory() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return double(usage.ru_maxrss) * 1024 / kMegabyte;
}

double currentMemory() {
  int64_t pages = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> pages >> resident;
  return double(resident) * double(sysconf(_SC_PAGESIZE)) / kMegabyte;
}

// Renders only the last half second, which is enough for the static parts of the frame to be cached.
void pass(double seconds, EmptyWindow& window) {
  constexpr int kRendered = 20;
  for (int steps = int(seconds / double(Clock::kStep)); steps > 0; steps--)
    Island::Step(steps <= kRendered ? &window : nullptr);
}

void waitForVillage() {
  do Island::Step();
  while (!GameWorld::GetInstance() || !GameWorld::GetInstance()->IsFullyLoaded());
}

// The late village, filled up with copies of the buildings that it has more than one of.
void loadFullVillage(const std::string& path) {
  constexpr size_t kBuildings = 800;
  GameWorld& world = *GameWorld::GetInstance();
  world.LoadWorldFromResources("Levels/LateGame");
  waitForVillage();
  Json village = Json::Parse(world.GenerateSaveGame().Write());
  Json buildings = SaveGameFormat::GetProperty(village, "Buildings");
  const auto idOf = [](const Json& building) { return SaveGameFormat::GetProperty(building, "DatabaseID").AsText(); };
  std::map<std::string, int> counts;
  for (const auto& [none, building] : buildings.Members()) counts[idOf(building)]++;
  for (size_t i = 0; buildings.Size() < kBuildings; i++)
    if (const Json building = buildings[i]; counts[idOf(building)] > 1) buildings.Add(building);
  village.Set(SaveGameFormat::GetOptimisedID("Buildings"), buildings);
  if (!MD5TextFile().WriteData(village.Write(), path)) std::abort();
  world.LoadWorld(path);
  waitForVillage();
  if (world.GetAllBuildings().size() < kBuildings) std::abort();
}

struct Memory {
  double peak, afterFiveMinutes, afterThirtyMinutes;
};

Memory play() {
  EmptyWindow window;
  const Island island;
  while (!Island::IsPlayable()) Island::Step();
  PlayerProfile::Instance().SetSeenIapWarning();
  PlayerProfile::Instance().OnNotificationPopupSeen();
  loadFullVillage(island.m_saves + "/full.dat");
  pass(5, window);
  const auto step = [] { Island::Step(); };
  for (const BenchScreen& screen : allScreens()) {
    returnToHUD(step);
    screen.open();
    pass(2, window);
  }
  returnToHUD(step);
  Memory memory{};
  pass(5 * 60, window);
  memory.afterFiveMinutes = currentMemory();
  pass(25 * 60, window);
  memory.afterThirtyMinutes = currentMemory();
  memory.peak = peakMemory();
  return memory;
}

double openWindow() {
  const EmptyWindow window;
  return peakMemory();
}

void MemoryPeak(benchmark::State& state) {
  for (auto _ : state) {
    const double reference = inOwnProcess(openWindow);
    const Memory memory = inOwnProcess(play);
    state.counters["megabytes"] = memory.peak;
    state.counters["megabytes_usually"] = memory.afterFiveMinutes;
    state.counters["ratio"] = memory.peak / reference;
    state.counters["target"] = 4;
    state.counters["growth_percent"] = (memory.afterThirtyMinutes / memory.afterFiveMinutes - 1) * 100;
    state.counters["growth_target"] = 2;
  }
}
BENCHMARK(MemoryPeak)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
