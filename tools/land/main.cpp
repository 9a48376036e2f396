// Makes the land of a world from its source: land SOURCE PALETTE FOLDER writes FOLDER/NAME.land and FOLDER/NAME.walk.
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>

#include "GroundPainter.h"
#include "LandBuilder.h"
#include "WalkingBaker.h"

static void write(const std::filesystem::path& path, const std::string& bytes) {
  std::ofstream out(path, std::ios::binary);
  if (!out.write(bytes.data(), std::streamsize(bytes.size())).flush())
    throw std::runtime_error(path.string() + ": cannot be written");
}

int main(int count, char** arguments) {
  if (count != 4) {
    std::fprintf(stderr, "usage: %s SOURCE PALETTE FOLDER\n", arguments[0]);
    return 2;
  }
  try {
    const std::filesystem::path source = arguments[1], folder = arguments[3];
    Palette palette;
    palette.Load(arguments[2]);
    const Island island(source, palette);
    LandFile file;
    file.map = paintGround(island);
    addLand(island, file);
    addSea(island, file);
    addClosedLand(island, file);
    std::filesystem::create_directories(folder);
    write(folder / (source.stem().string() + ".land"), file.Write());
    write(folder / (source.stem().string() + ".walk"), bakeWalking(island, {}).Write());
  } catch (const std::exception& mistake) {
    std::fprintf(stderr, "%s\n", mistake.what());
    return 1;
  }
}
