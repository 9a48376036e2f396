// Measures the game logic of a frame in a village of 800 buildings and 35 villagers. The reference is a minimal model
// of such a frame, which updates a few numbers in as many objects.
#include <array>

#include "FullVillage.h"
#include "Race.h"

namespace {

// ---- the reference ----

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
  std::array<char, 450> rest{};  // makes it as large as a real building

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

// Walks along a closed path.
struct ModelWalker {
  Vector2 position{0};
  std::array<Vector2, 8> corners{};
  size_t next = 0;

  void Step(float way) {
    while (way > 0) {
      const Vector2 ahead = corners[next] - position;
      const float length = glm::length(ahead);
      if (length > way) {
        position += ahead * (way / length);
        return;
      }
      position = corners[next];
      next = (next + 1) % corners.size();
      way -= std::max(length, .001f);
    }
  }
};

class ModelVillage {
 public:
  ModelVillage() {
    for (int i = 0; i < 800; i++) {
      auto building = std::make_unique<ModelBuilding>();
      building->x = float(i % 40) * 2 - 40, building->z = float(i / 40) * 2 - 20;
      building->isWorking = i % 20 == 0, building->isRepaired = i % 90 == 0;
      m_buildings.push_back(std::move(building));
      // Real buildings are not adjacent in memory.
      m_gaps.push_back(std::make_unique<char[]>(size_t(200 + i * 37 % 900)));
    }
    for (size_t i = 0; i < m_walkers.size(); i++)
      for (size_t k = 0; k < 8; k++)
        m_walkers[i].corners[k] = Vector2(float((i * 7 + k * k * 5) % 30), float(k * 3 % 7));
  }
  void Step() {
    m_frame.second += ++m_steps % 40 == 0;
    m_busy.clear();
    for (auto& building : m_buildings) {
      building->Step(m_frame);
      if (building->IsBusy()) m_busy.push_back(building.get());
    }
    for (ModelWalker& walker : m_walkers) walker.Step(m_frame.delta);
    benchmark::DoNotOptimize(m_busy.data());
  }

 private:
  std::vector<std::unique_ptr<ModelObject>> m_buildings;
  std::vector<std::unique_ptr<char[]>> m_gaps;
  std::vector<ModelObject*> m_busy;
  std::array<ModelWalker, 35> m_walkers;
  ModelFrame m_frame;
  int m_steps = 0;
};

// ---- ours ----

void WorldStep(benchmark::State& state) {
  ModelVillage model;
  village();
  std::vector<double> times;
  times.reserve(size_t(state.max_iterations));
  const size_t before = s_allocations;
  race(state, 25, [&] { times.push_back(secondsFor(WholeGame::Step)); }, [&] { model.Step(); });
  state.counters["allocations"] = double(s_allocations - before) / double(times.size());
  std::sort(times.begin(), times.end());
  state.counters["median_us"] = times[times.size() / 2] * 1e6;
  state.counters["median_target"] = 600;
  state.counters["p99_ratio"] = times[times.size() * 99 / 100] / times[times.size() / 2];
  state.counters["p99_target"] = 3;
}
BENCHMARK(WorldStep)->UseManualTime()->Iterations(4000)->Unit(benchmark::kMicrosecond);

// Measures the longest frame while 800 buildings switch to the models of a new season.
void SeasonChange(benchmark::State& state) {
  village();
  WeatherManager& weather = WeatherManager::Instance();
  bool isWinter = false;
  double sum = 0;
  for (auto _ : state) {
    isWinter = !isWinter;
    if (isWinter)
      weather.SetSeasonWinter();
    else
      weather.SetSeasonSummer();
    double longest = 0;
    for (int frame = 0; frame < 80; frame++) longest = std::max(longest, secondsFor(WholeGame::Step));
    state.SetIterationTime(longest);
    sum += longest;
  }
  state.counters["longest_frame_ms"] = sum / double(state.iterations()) * 1000;
  state.counters["longest_frame_target"] = 6;
}
BENCHMARK(SeasonChange)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
