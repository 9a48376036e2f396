// Measures writing a save of 800 buildings to the disk, with checksum, escaping and atomic replacement. The reference
// is the MD5 of the text and the replacement of a file of the same size.
#include <cstdlib>
#include <filesystem>

#include "Race.h"
#include "core/framework/data/MD5TextFile.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"

namespace {

void SaveWrite(benchmark::State& state) {
  char name[] = "./save_writeXXXXXX";  // not in /tmp, which may be in memory
  const std::string folder = mkdtemp(name);
  std::string payload;
  while (payload.size() < 193 << 10) payload += R"({"n":"Shelter_Large","l":-42.5,"m":3.5,"p":2,"o":true,"u":[1,2]},)";
  MD5TextFile sealed;
  sealed.GenerateData(payload);
  const std::string content = sealed.GetData();
  race(
      state, 1.2,
      [&] {
        MD5TextFile file;
        if (!file.WriteData(payload, folder + "/world.dat")) std::abort();
      },
      [&] {
        benchmark::DoNotOptimize(md5Hex(payload));
        if (!files::replace(folder + "/bare.dat", content)) std::abort();
      });
  std::filesystem::remove_all(folder);
}
BENCHMARK(SaveWrite)->UseManualTime();

}  // namespace
