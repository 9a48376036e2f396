// Writing the save of a large village: checksum, envelope and atomic replace, against the bare replace of the same
// bytes.
#include <benchmark/benchmark.h>
#include <filesystem>

#include "core/framework/MD5TextFile.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

static const std::string kPath = std::filesystem::temp_directory_path() / "save_write.dat";

static std::string makeSave() {
  Json buildings = Json::Array();
  for (int i = 0; i < 800; i++) {
    Json building;
    building.Set("n", "LumberCamp").Set("l", i % 40 + .5f).Set("m", i / 40 - 20).Set("p", i % 5 + 1).Set("o", true);
    building.Set("r", "IDLE")
        .Set("s", 0)
        .Set("t", 180)
        .Set("q", 152.25f)
        .Set("u", Json::Array())
        .Set("v", 0)
        .Set("w", 0);
    building.Set("x", Json::Array()).Set("y", false).Set("D", 0).Set("E", 0).Set("z", 0).Set("A", 0);
    building.Set("B", 1718000000 + i).Set("C", 0);
    buildings.Add(building);
  }
  return Json().Set("k", buildings).Write();
}

static void SaveInItsEnvelope(benchmark::State& state) {
  const std::string save = makeSave();
  for (auto _ : state) benchmark::DoNotOptimize(MD5TextFile().WriteData(save, kPath));
  state.SetBytesProcessed(state.iterations() * int64_t(save.size()));
}
BENCHMARK(SaveInItsEnvelope)->UseRealTime()->Unit(benchmark::kMillisecond);

static void BareReplace(benchmark::State& state) {
  MD5TextFile file;
  file.GenerateData(makeSave());
  for (auto _ : state) benchmark::DoNotOptimize(files::replace(kPath, file.GetData()));
  files::remove(kPath);
}
BENCHMARK(BareReplace)->UseRealTime()->Unit(benchmark::kMillisecond);
