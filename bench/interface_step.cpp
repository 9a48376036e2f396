// Measures the menu update, layout and batching of a frame, for the HUD alone and with each panel open. The reference
// is the rest of the same frame.
#include <benchmark/benchmark.h>

#include "FullVillage.h"
#include "Screens.h"

namespace {

struct Cost {
  double interface, world;  // seconds, medians
  double allocations;       // of the interface in a frame, the median
};

// The menu root is disabled and stepped separately, so that it can be timed.
Cost measure() {
  MenuRoot& menus = *MenuRoot::Instance();
  menus.SetEnabled(false);
  std::vector<double> interface, world, allocations;
  for (int frame = 0; frame < 400; frame++) {
    world.push_back(secondsFor(WholeGame::Step));
    const size_t before = s_allocations;
    const double seconds = secondsFor([&] { menus.OnStep(), menus.OnLateStep(); });
    allocations.push_back(double(s_allocations - before));
    interface.push_back(seconds);
  }
  menus.SetEnabled(true);
  return {median(interface), median(world), median(allocations)};
}

void InterfaceStep(benchmark::State& state) {
  village();
  const BenchScreen panel = panels()[size_t(state.range(0))];
  returnToHUD(WholeGame::Step);
  panel.open();
  for (int frame = 0; frame < 120; frame++) WholeGame::Step();
  state.SetLabel(std::string(panel.name) + " on " + currentPage());
  for (auto _ : state) {
    const Cost cost = measure();
    state.SetIterationTime(cost.interface);
    state.counters["ratio"] = cost.interface / cost.world;
    state.counters["target"] = 1;
    state.counters["allocations"] = cost.allocations;
  }
}
BENCHMARK(InterfaceStep)
    ->DenseRange(0, int(panels().size()) - 1)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
