#pragma once
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

// Runs our way and a peer's in turns, so that whatever else the machine does slows both alike. Shows how long ours
// took, how many times the peer's time that was (the median), and how many it may be.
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
