// Prepares the effects of the world: one page with their pictures, and a template for each, so that scenes, buildings
// and weather can ask for an effect like for any other thing.
//
//   effects SOURCE.effects SPRITES DATA     writes DATA/Effects/SOURCE.* and DATA/Prefabs/Effects/NAME.objects

#include <cstdio>
#include <filesystem>

#include "SpritePage.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/particles/ParticleEffect.h"

namespace fs = std::filesystem;

static void write(const fs::path& path, const std::string& text) {
  files::makeFolder(path.parent_path());
  if (!files::replace(path, text)) throw SourceError(path, 0, "cannot be written");
}

// Whether an emitter goes on for ever: a rate without "for seconds", or a burst that comes back.
static bool isEndless(const SourceLine& emitter) {
  for (const SourceLine& line : emitter.body)
    if ((line.word == "rate" && line.arguments.size() == 1) || (line.word == "burst" && line.arguments.size() == 3))
      return true;
  return false;
}

static void prepare(const SourceLine& effect, const fs::path& sprites, const fs::path& templates, SpritePage& page) {
  const std::string& name = effect.Argument(0, "a name");
  bool endless = false;
  for (const SourceLine& emitter : effect.body) {
    endless |= isEndless(emitter);
    for (const SourceLine& line : emitter.body) {
      if (line.word != "image") continue;
      const std::string& image = line.Argument(0, "a picture");
      const fs::path file = sprites / (image + ".svg");
      if (!fs::exists(file)) throw SourceError(line, "there is no " + file.string());
      page.Add(image, file);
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
  Resources::SetFolder(data);     // where the colours are
  ParticleEffect::Read(effects);  // as the game will, so that mistakes show here
  SpritePage page;
  for (const SourceLine& effect : effects) prepare(effect, words[2], data / "Prefabs/Effects", page);
  write(data / "Effects" / source.filename(), *files::read(source));
  page.Write(data / "Effects" / source.stem());
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
