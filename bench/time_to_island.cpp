// Measures the wall time from the start until the late village is playable. The reference is the time of the splash,
// logo and fades, which are intended waits.
#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>

#include "BuildPaths.h"
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "OwnProcess.h"
#include "core/shell/Game.h"
#include "core/shell/GameComponents.h"
#include "core/shell/GameWorld.h"
#include "engine/app/Device.h"
#include "engine/app/GameLoop.h"
#include "engine/base/Clock.h"

namespace {

struct Times {
  double total = 0, timedWaits = 0;  // seconds
};
Times s_times;

// Counts the steps of the timed waits, and ends the run once the load screen has gone.
class Stopwatch : public Component {
 public:
  void OnStep() override {
    const Game& game = *Game::Instance();
    const bool isLoaded = game.GetState() == Game::eInScene && !game.ShouldLoadScreenBeVisible();
    if (isLoaded || game.GetState() == Game::eGameState_TransitionToLoadScreen)
      s_times.timedWaits += double(Clock::kStep);
    if (isLoaded && MenuLayerLoadScreen::GetInstance()->IsFullyHidden()) {
      s_times.total = std::chrono::duration<double>(std::chrono::steady_clock::now() - s_start).count();
      Device::Quit();
    }
  }

  static inline std::chrono::steady_clock::time_point s_start;
};

Times startGame() {
  const std::filesystem::path saves = std::filesystem::temp_directory_path() / ("Village" + std::to_string(getpid()));
  Device::SetSaveFolder(saves);
  std::filesystem::copy_file(dataFolder() + "/Levels/LateGame", GameWorld::GameDefaultSavePath());

  Stopwatch::s_start = std::chrono::steady_clock::now();
  addGameComponents();
  GameLoop::Run({.headless = true, .data = dataFolder()}, [] {
    Scenes::LoadNow("Main");
    Scenes::CreateObject("Stopwatch").AddComponent<Stopwatch>().GetObject().KeepAcrossScenes();
  });
  std::filesystem::remove_all(saves);
  return s_times;
}

void TimeToIsland(benchmark::State& state) {
  for (auto _ : state) {
    const Times times = inOwnProcess(startGame);
    state.SetIterationTime(times.total);
    state.counters["ratio"] = times.total / times.timedWaits;
    state.counters["target"] = 1.25;
  }
}
BENCHMARK(TimeToIsland)->UseManualTime()->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
