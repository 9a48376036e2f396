#pragma once
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

// Runs our code and a reference implementation (the peer) alternately, so that other load on the machine slows both
// alike. Reports our time, the median ratio to the peer's time, and the target for that ratio.
template <class Ours, class Peer>
void race(benchmark::State& state, double target, const Ours& ours, const Peer& peer) {
  using WallClock = std::chrono::steady_clock;
  std::vector<double> ratios;
  for (auto _ : state) {
    const auto start = WallClock::now();
    peer();
    const auto middle = WallClock::now();
    ours();
    const std::chrono::duration<double> time = WallClock::now() - middle, peerTime = middle - start;
    state.SetIterationTime(time.count());
    ratios.push_back(time / peerTime);
  }
  std::nth_element(ratios.begin(), ratios.begin() + ptrdiff_t(ratios.size() / 2), ratios.end());
  state.counters["ratio"] = ratios[ratios.size() / 2];
  state.counters["target"] = target;
}
