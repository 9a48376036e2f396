// Measures the frame time of the late village with software rendering, at 1280x720 on four cores: while the camera is
// dragged, and while it stands still. It includes the game's step.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cmath>
#include <vector>

#include "Island.h"
#include "OwnProcess.h"
#include "Screens.h"
#include "presentation/camera/CameraController.h"
#include "world/WeatherManager.h"

namespace {

constexpr int kFrames = 200, kWarmUp = 80, kFogLifts = 600;  // in steps

struct Times {
  double median, slow;  // milliseconds; slow: the 95th percentile
};
struct FrameTimes {
  Times moving, standing;
};

// Calls `touch` with the number of the step before each one.
template <class Touch>
Times measure(EmptyWindow& window, Touch touch) {
  std::vector<double> times;
  for (int i = 0; i < kWarmUp + kFrames; i++) {
    touch(i);
    const auto start = std::chrono::steady_clock::now();
    Island::Step(&window);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    if (i >= kWarmUp) times.push_back(took.count());
  }
  std::sort(times.begin(), times.end());
  return {times[kFrames / 2], times[kFrames * 95 / 100]};
}

FrameTimes play() {
  setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
  setenv("LP_NUM_THREADS", "4", 1);
  EmptyWindow window;
  Input::SetScreen(1280, 720);
  const Island island;
  while (!Island::IsPlayable()) Island::Step();
  PlayerProfile::Instance().SetSeenIapWarning();
  PlayerProfile::Instance().OnNotificationPopupSeen();
  QuestManager::Instance().SkipTutorial();
  GameWorld::GetInstance()->LoadWorldFromResources("Levels/LateGame");
  do Island::Step();
  while (!GameWorld::GetInstance()->IsFullyLoaded());
  WeatherManager::Instance().SetSeasonSummer();
  WeatherManager::Instance().SetWeather("Sunny");
  for (int step = 0; step < kFogLifts; step++) Island::Step();
  returnToHUD([] { Island::Step(); });
  const Vector3 fire = GameWorld::GetInstance()->FindBuildingByID("CampFire")->GetPosition();
  while (!CameraController::GetInstance()->ScrollTowardsWorldPoint(fire, true)) Island::Step();

  FrameTimes frames;
  frames.standing = measure(window, [](int) {});
  frames.moving = measure(window, [](int step) {
    const float angle = float(step) * .06f;
    Input::Touch(0, step ? FingerTouch::eMoved : FingerTouch::eBegan,
                 {560 + 300 * std::sin(angle), 560 + 120 * std::sin(2 * angle)});
  });
  if (!CameraController::GetInstance()->IsDragging()) std::abort();
  return frames;
}

void FrameRender(benchmark::State& state) {
  for (auto _ : state) {
    const FrameTimes frames = inOwnProcess(play);
    state.counters["moving_ms"] = frames.moving.median;
    state.counters["moving_p95_ms"] = frames.moving.slow;
    state.counters["moving_target"] = 33;
    state.counters["standing_ms"] = frames.standing.median;
    state.counters["standing_p95_ms"] = frames.standing.slow;
    state.counters["standing_target"] = 15;
  }
}
BENCHMARK(FrameRender)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
