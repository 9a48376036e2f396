// Measures by how much the frames of the boot exceed their 1/40 s, summed up until the village is playable. The
// reference is opening an empty window.
#include <algorithm>
#include <benchmark/benchmark.h>

#include "Island.h"
#include "OwnProcess.h"

namespace {

struct BootTimes {
  double overrun = 0, longestFrame = 0;  // seconds
  int longestState = 0;                  // the boot's state in that frame
};

// Only counts the main thread. Sounds are decoded by others, which do not delay a frame of the game.
double frameTime() { return workTime(CLOCK_THREAD_CPUTIME_ID); }

BootTimes boot() {
  double last = frameTime();
  const Island island;
  BootTimes times{frameTime() - last};
  for (int steps = 0; !Island::IsPlayable(); steps++) {
    if (steps > 10000) std::abort();  // the boot hangs
    const int state = Game::Instance()->GetState();
    last = frameTime();
    Island::Step();
    const double frame = frameTime() - last;
    if (frame > times.longestFrame) times.longestFrame = frame, times.longestState = state;
    times.overrun += std::max(0., frame - double(Clock::kStep));
  }
  return times;
}

double openWindow() {
  const double start = workTime();
  const EmptyWindow window;
  return workTime() - start;
}

void BootOverrun(benchmark::State& state) {
  double overrun = 0, reference = 0;
  BootTimes slowest;
  for (auto _ : state) {
    reference += inOwnProcess(openWindow);
    const BootTimes times = inOwnProcess(boot);
    state.SetIterationTime(times.overrun);
    overrun += times.overrun;
    if (times.longestFrame > slowest.longestFrame) slowest = times;
  }
  state.counters["ratio"] = overrun / reference;
  state.counters["target"] = 3;
  state.counters["longest_frame_ms"] = slowest.longestFrame * 1000;
  state.counters["longest_frame_state"] = slowest.longestState;
  state.counters["longest_frame_target"] = 25;
}
BENCHMARK(BootOverrun)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
