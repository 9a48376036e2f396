#pragma once
#include <atomic>
#include <cstdlib>
#include <ctime>
#include <new>

#include "economy/PeopleManager.h"
#include "engine/files/Json.h"
#include "play/WholeGame.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

// Counts heap allocations. This replaces the global operators, so only one file of a program may include this header.
static std::atomic<size_t> s_allocations;
[[gnu::noinline]] void* operator new(size_t size) {
  s_allocations++;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// The late village, filled up to 800 buildings and 35 villagers.
class FullVillage : public WholeGame {
 public:
  FullVillage() {
    if (!Start()) std::abort();
    GameWorld::GetInstance()->LoadWorldFromResources("Levels/LateGame");
    if (!WaitForVillage()) std::abort();
    Fill();
    WeatherManager::Instance().SetWeather("Calm");
    // By then all villagers have arrived, and all buildings have their seasonal models.
    for (int i = 0; i < 400; i++) Step();
  }

 private:
  // Adds common small buildings up to the maximum number of buildings.
  static void Fill() {
    constexpr const char* kIds[] = {"SandPath", "FlowerBed", "DriftFence", "TorchPost", "ATree_1x1", "GrassTuft"};
    GameWorld& world = *GameWorld::GetInstance();
    world.GetPeopleManager().CreatePeople(35 - world.GetPeopleManager().GetPopulationCount(), false);
    for (int x = -60; x < 60; x += 2)
      for (int z = -50; z < 40; z++) {
        const size_t count = world.GetAllBuildings().size();
        if (count == 800) return;
        const Vector3 position(float(x) + .5f, 0, float(z) + .5f);
        if (world.CanPlaceBuilding(position, {1, 1}, nullptr, false) != GameWorld::eCanPlace) continue;
        Json one;
        one.Set("DatabaseID", kIds[count % std::size(kIds)]).Set("XPos", position.x).Set("ZPos", position.z);
        world.LoadBuildingFromJSON(one.Set("PlacementConfirmed", true));
      }
    std::abort();
  }
};

inline FullVillage& village() {
  static FullVillage real;
  return real;
}

// The CPU time that this thread spends on `work`. Unlike wall time, it does not include other processes.
template <class Work>
double secondsFor(const Work& work) {
  const auto now = [] {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
  };
  const double start = now();
  work();
  return now() - start;
}
