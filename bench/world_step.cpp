// All logic of a frame in a village of 800 buildings and 35 villagers, against a lean model of such a frame: the same
// walk over as many objects with a few numbers each.
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <new>

#include "Race.h"
#include "core/framework/MD5TextFile.h"
#include "core/shell/GameComponents.h"
#include "core/shell/GameWorld.h"
#include "economy/ObjectDatabase.h"
#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/SoundDevice.h"
#include "world/Building.h"
#include "world/WeatherManager.h"

static std::atomic<size_t> s_allocations;
void* operator new(size_t size) {
  s_allocations++;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

// ---- the peer ----

struct ModelFrame {
  float delta = Clock::kStep;
  int64_t second = 1000;
  float view[16] = {1, 0, 0, 0, 0, .8f, .6f, .6f, 0, .6f, -.8f, -.8f, 0, 0, 30, 40};
};

struct ModelObject {
  virtual ~ModelObject() = default;
  virtual void Step(const ModelFrame& frame) = 0;
  virtual bool IsBusy() const = 0;
};

struct ModelBuilding : ModelObject {
  float x = 0, y = 0, z = 0, health = 100, scale = 0;
  bool isWorking = false, isRepaired = false, isSeen = true;
  int left = 600;
  int64_t last = 0;
  std::array<char, 450> rest{};  // what a real one carries besides

  void Step(const ModelFrame& frame) override {
    if (scale > 0) scale = std::max(0.f, scale - frame.delta);
    if (isRepaired) health = std::min(100.f, health + frame.delta);
    if (isWorking && frame.second != last && (left -= int(frame.second - last)) <= 0) left = 600;
    last = frame.second;
    const float* m = frame.view;
    const float w = m[3] * x + m[7] * y + m[11] * z + m[15];
    const float across = (m[0] * x + m[4] * y + m[8] * z + m[12]) / w;
    const float up = (m[1] * x + m[5] * y + m[9] * z + m[13]) / w;
    isSeen = std::abs(across) < 1.2f && std::abs(up) < 1.2f;
  }
  bool IsBusy() const override { return isWorking; }
};

class ModelVillage {
 public:
  ModelVillage() {
    for (int i = 0; i < 800; i++) {
      auto building = std::make_unique<ModelBuilding>();
      building->x = float(i % 40) * 2 - 40, building->z = float(i / 40) * 2 - 20;
      building->isWorking = i % 20 == 0, building->isRepaired = i % 90 == 0;
      m_buildings.push_back(std::move(building));
      m_gaps.push_back(std::make_unique<char[]>(size_t(200 + i * 37 % 900)));  // real ones don't lie side by side
    }
  }
  void Step() {
    m_frame.second += ++m_steps % 40 == 0;
    m_busy.clear();
    for (auto& building : m_buildings) {
      building->Step(m_frame);
      if (building->IsBusy()) m_busy.push_back(building.get());
    }
    benchmark::DoNotOptimize(m_busy.data());
  }

 private:
  std::vector<std::unique_ptr<ModelObject>> m_buildings;
  std::vector<std::unique_ptr<char[]>> m_gaps;
  std::vector<ModelObject*> m_busy;
  ModelFrame m_frame;
  int m_steps = 0;
};

// ---- ours ----

class RealVillage {
 public:
  RealVillage() : m_saves(std::filesystem::temp_directory_path() / "world_step") {
    std::filesystem::remove_all(m_saves);
    Resources::SetFolder(TAVRIN_DATA);
    Device::SetSaveFolder(m_saves);
    Clock::SetManual(true);
    Clock::SetDate(fromCalendar({2024, 6, 1, 12}));
    Random::Seed(1);
    SoundDevice::Open(true);
    addGameComponents();
    Scenes::LoadNow("Main");
    Load();
    const std::string world = m_saves + "/village.dat";
    MD5TextFile().WriteData(Describe().Write(), world);
    GameWorld::GetInstance()->LoadWorld(world);
    Step();
    Load();
    for (int i = 0; i < 400; i++) Step();  // everybody has come, everything is dressed
    if (GameWorld::GetInstance()->GetAllBuildings().size() < 800) std::abort();
  }
  ~RealVillage() {
    Scenes::Clear();
    std::filesystem::remove_all(m_saves);
  }

  void Step() {
    Clock::Advance(Clock::kStep);
    Clock::BeginStep(Clock::kStep);
    Input::BeginFrame();
    Scenes::Step();
    Scenes::EndFrame();
  }

 private:
  void Load() {
    for (int step = 0; step < 4000; step++) {
      Step();
      if (GameWorld::GetInstance() && GameWorld::GetInstance()->IsFullyLoaded()) return;
    }
    std::abort();
  }
  // Some of everything, side by side; one in twenty is being upgraded.
  static Json Describe() {
    std::vector<std::string> ids;
    for (const auto& [id, entry] : ObjectDatabase::Instance().GetBuildings().Members())
      if (entry["AssetPrefab"].IsText() && entry["SizeX"].AsInt() <= 4) ids.push_back(id);
    Json buildings = Json::Array(), people = Json::Array();
    for (int i = 0; i < 800; i++) {
      Json one;
      one.Set("DatabaseID", ids[size_t(i) % ids.size()]).Set("XPos", i % 40 * 3 - 60).Set("ZPos", i / 40 * 5 - 60);
      one.Set("level", 1).Set("PlacementConfirmed", true).Set("BuildState", i % 20 ? "IDLE" : "UPG");
      buildings.Add(std::move(one));
    }
    for (int i = 0; i < 35; i++) people.Add(Json().Set("ID", i));
    return Json().Set("Buildings", std::move(buildings)).Set("PeopleManager", Json().Set("People", std::move(people)));
  }

  std::string m_saves;
};

RealVillage& village() {
  static RealVillage real;
  return real;
}

double stepInSeconds(RealVillage& real) {
  const auto start = std::chrono::steady_clock::now();
  real.Step();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void WorldStep(benchmark::State& state) {
  ModelVillage model;
  RealVillage& real = village();
  std::vector<double> times;
  times.reserve(size_t(state.max_iterations));
  const size_t before = s_allocations;
  race(
      state, 25, [&] { times.push_back(stepInSeconds(real)); }, [&] { model.Step(); });
  state.counters["allocations"] = double(s_allocations - before) / double(times.size());
  std::sort(times.begin(), times.end());
  state.counters["p99_to_median"] = times[times.size() * 99 / 100] / times[times.size() / 2];
}
BENCHMARK(WorldStep)->UseManualTime()->Iterations(4000)->Unit(benchmark::kMicrosecond);

// The longest frame while 800 buildings dress for a new season; the limit is 6 ms.
void SeasonChange(benchmark::State& state) {
  RealVillage& real = village();
  WeatherManager& weather = WeatherManager::Instance();
  bool isWinter = false;
  for (auto _ : state) {
    (isWinter = !isWinter) ? weather.SetSeasonWinter() : weather.SetSeasonSummer();
    double longest = 0;
    for (int frame = 0; frame < 80; frame++) longest = std::max(longest, stepInSeconds(real));
    state.SetIterationTime(longest);
  }
}
BENCHMARK(SeasonChange)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
