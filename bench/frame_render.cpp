// How long a picture of the grown village takes without a graphics card, at 1280x720 on four cores: while a finger
// drags the land, and while the view stands. The step of the game that comes before it is counted in.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cmath>
#include <vector>

#include "Island.h"
#include "OwnProcess.h"
#include "world/WeatherManager.h"

namespace {

constexpr int kPictures = 200, kWarmUp = 80, kFogLifts = 600;  // steps

struct Times {
  double median, slow;  // milliseconds; slow: the 95th percentile
};
struct Pictures {
  Times moving, standing;
};

// `touch` is asked before every step.
template <class Touch>
Times measure(EmptyWindow& window, Touch touch) {
  std::vector<double> times;
  for (int i = 0; i < kWarmUp + kPictures; i++) {
    touch(i);
    const auto start = std::chrono::steady_clock::now();
    Island::Step(&window);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    if (i >= kWarmUp) times.push_back(took.count());
  }
  std::sort(times.begin(), times.end());
  return {times[kPictures / 2], times[kPictures * 95 / 100]};
}

Pictures play() {
  setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
  setenv("LP_NUM_THREADS", "4", 1);
  EmptyWindow window;
  Input::SetScreen(1280, 720);
  const Island island;
  while (!Island::IsPlayable()) Island::Step();
  GameWorld::GetInstance()->LoadWorldFromResources("Levels/LateGame");
  do Island::Step();
  while (!GameWorld::GetInstance()->IsFullyLoaded());
  WeatherManager::Instance().SetSeasonSummer();
  WeatherManager::Instance().SetWeather("Sunny");
  for (int step = 0; step < kFogLifts; step++) Island::Step();

  Pictures pictures;
  pictures.standing = measure(window, [](int) {});
  pictures.moving = measure(window, [](int step) {
    const float angle = float(step) * .06f;
    Input::Touch(0, step ? FingerTouch::eMoved : FingerTouch::eBegan,
                 {640 + 300 * std::sin(angle), 200 + 120 * std::sin(2 * angle)});
  });
  return pictures;
}

void Picture(benchmark::State& state) {
  for (auto _ : state) {
    const Pictures pictures = inOwnProcess(play);
    state.counters["moving_ms"] = pictures.moving.median;
    state.counters["moving_p95_ms"] = pictures.moving.slow;
    state.counters["moving_target"] = 33;
    state.counters["standing_ms"] = pictures.standing.median;
    state.counters["standing_p95_ms"] = pictures.standing.slow;
    state.counters["standing_target"] = 15;
  }
}
BENCHMARK(Picture)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
