// Compiles the particle effects of the world: one texture atlas with their images, and an object template for each
// effect, so that scenes, buildings and weather can create it like any other object.
//
//   effects SOURCE.effects SPRITES DATA     writes DATA/Effects/SOURCE.* and DATA/Prefabs/Effects/NAME.objects

#include <cstdio>
#include <filesystem>

#include "ParticleAtlas.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/particles/ParticleEffect.h"

namespace fs = std::filesystem;

static void write(const fs::path& path, const std::string& text) {
  files::makeFolder(path.parent_path());
  if (!files::replace(path, text)) throw SourceError(path, 0, "cannot be written");
}

// Returns whether an emitter never stops: it has a rate without a duration, or a repeating burst.
static bool isEndless(const SourceLine& emitter) {
  for (const SourceLine& line : emitter.body)
    if ((line.word == "rate" && line.arguments.size() == 1) || (line.word == "burst" && line.arguments.size() == 3))
      return true;
  return false;
}

static void compileEffect(const SourceLine& effect, const fs::path& sprites, const fs::path& templates,
                          ParticleAtlas& atlas) {
  const std::string& name = effect.Argument(0, "a name");
  bool endless = false;
  for (const SourceLine& emitter : effect.body) {
    endless |= isEndless(emitter);
    for (const SourceLine& line : emitter.body) {
      if (line.word != "image") continue;
      const std::string& image = line.Argument(0, "an image");
      const fs::path file = sprites / (image + ".svg");
      if (!fs::exists(file)) throw SourceError(line, "there is no " + file.string());
      atlas.Add(image, file);
    }
  }
  write(templates / (name + ".objects"), "object " + fs::path(name).filename().string() +
                                             " {\n  ParticleSystem effect=" + name + "\n" +
                                             (endless ? "" : "  AutoDestroyVFX\n") + "}\n");
}

int main(int count, char** words) try {
  if (count != 4) {
    std::fprintf(stderr, "effects SOURCE.effects SPRITES DATA\n");
    return 2;
  }
  const fs::path source = words[1], data = words[3];
  const std::vector<SourceLine> effects = readSourceFile(source);
  Resources::SetFolder(data);     // ParticleEffect reads the palette from there
  ParticleEffect::Read(effects);  // reports errors in the source
  ParticleAtlas atlas;
  for (const SourceLine& effect : effects) compileEffect(effect, words[2], data / "Prefabs/Effects", atlas);
  write(data / "Effects" / source.filename(), *files::read(source));
  atlas.Write(data / "Effects" / source.stem());
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
