#pragma once
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

// Runs our code and a reference implementation alternately, so that other load on the machine slows both
// alike. Reports our time, the median ratio to the time of the reference, and the target for that ratio.
template <class Ours, class Reference>
void race(benchmark::State& state, double target, const Ours& ours, const Reference& reference) {
  using WallClock = std::chrono::steady_clock;
  std::vector<double> ratios;
  for (auto _ : state) {
    const auto start = WallClock::now();
    reference();
    const auto middle = WallClock::now();
    ours();
    const std::chrono::duration<double> time = WallClock::now() - middle, referenceTime = middle - start;
    state.SetIterationTime(time.count());
    ratios.push_back(time / referenceTime);
  }
  std::nth_element(ratios.begin(), ratios.begin() + ptrdiff_t(ratios.size() / 2), ratios.end());
  state.counters["ratio"] = ratios[ratios.size() / 2];
  state.counters["target"] = target;
}
