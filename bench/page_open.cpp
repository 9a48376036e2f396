// Measures the longest frame while a page or popup opens for the first time. The reference is a usual frame of the full
// village.
#include <benchmark/benchmark.h>

#include "FullVillage.h"
#include "OwnProcess.h"
#include "Screens.h"

namespace {

struct Opening {
  double longest = 0, usual = 0;  // seconds
  size_t screen = 0;
};

Opening openEveryScreen() {
  village();
  returnToHUD(WholeGame::Step);
  std::vector<double> frames;
  for (int frame = 0; frame < 400; frame++) frames.push_back(secondsFor(WholeGame::Step));
  Opening worst{0, median(frames)};

  const std::vector<BenchScreen> screens = allScreens();
  for (size_t i = 0; i < screens.size(); i++) {
    double longest = secondsFor([&] { screens[i].open(), WholeGame::Step(); });
    for (int frame = 0; frame < 40; frame++) longest = std::max(longest, secondsFor(WholeGame::Step));
    if (longest > worst.longest) worst.longest = longest, worst.screen = i;
    returnToHUD(WholeGame::Step);
  }
  return worst;
}

void PageOpen(benchmark::State& state) {
  for (auto _ : state) {
    const Opening worst = inOwnProcess(openEveryScreen);
    state.SetIterationTime(worst.longest);
    state.SetLabel(allScreens()[worst.screen].name);
    state.counters["ratio"] = worst.longest / worst.usual;
    state.counters["target"] = 35;
  }
}
BENCHMARK(PageOpen)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
