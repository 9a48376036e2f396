// From the start of the program to the village, less the waits that are meant to be: frames of 1/40 s each, of which
// only what is longer counts. Against the first picture of an empty window.
#include <algorithm>
#include <benchmark/benchmark.h>

#include "Island.h"
#include "OwnProcess.h"

namespace {

struct BootTimes {
  double overrun = 0, longestFrame = 0;  // seconds
};

BootTimes boot() {
  double last = now();
  const Island island;
  BootTimes times{now() - last};
  while (!Island::IsPlayable()) {
    last = now();
    Island::Step();
    const double frame = now() - last;
    times.longestFrame = std::max(times.longestFrame, frame);
    times.overrun += std::max(0., frame - double(Clock::kStep));
  }
  return times;
}

double openWindow() {
  const double start = now();
  const EmptyWindow window;
  return now() - start;
}

void BootOverrun(benchmark::State& state) {
  double overrun = 0, peer = 0, longest = 0;
  for (auto _ : state) {
    peer += inOwnProcess(openWindow);
    const BootTimes times = inOwnProcess(boot);
    state.SetIterationTime(times.overrun);
    overrun += times.overrun;
    longest = std::max(longest, times.longestFrame);
  }
  state.counters["ratio"] = overrun / peer;
  state.counters["target"] = 3;
  state.counters["longest_frame_ms"] = longest * 1000;
  state.counters["longest_frame_target"] = 25;
}
BENCHMARK(BootOverrun)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
