// Compiles the particle effects of the world: one texture atlas with their images, and an object template for each
// effect, so that scenes, buildings and weather can create it like any other object.
//
//   effects SOURCE.effects SPRITES DATA     writes DATA/Effects/SOURCE.* and DATA/Prefabs/Effects/NAME.objects

#include <cstdio>
#include <filesystem>

#include "Drawings.h"
#include "ParticleAtlas.h"
#include "ToolFiles.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Resources.h"
#include "engine/particles/ParticleEffect.h"

namespace fs = std::filesystem;

// Returns whether an emitter never stops: it has a rate without a duration, or a repeating burst.
static bool isEndless(const SourceLine& emitter) {
  for (const SourceLine& line : emitter.body)
    if ((line.word == "rate" && line.arguments.size() == 1) || (line.word == "burst" && line.arguments.size() == 3))
      return true;
  return false;
}

static void compileEffect(const SourceLine& effect, const Drawings& sprites, const fs::path& templates,
                          ParticleAtlas& atlas) {
  const std::string& name = effect.Argument(0, "a name");
  bool endless = false;
  for (const SourceLine& emitter : effect.body) {
    endless |= isEndless(emitter);
    for (const SourceLine& line : emitter.body) {
      if (line.word != "image") continue;
      const std::string& image = line.Argument(0, "an image");
      if (!sprites.Has(image)) throw SourceError(line, "no drawing is called \"" + image + "\"");
      atlas.Add(image, sprites.Paint(image));
    }
  }
  writeCompiled(templates / (name + ".objects"), "object " + fs::path(name).filename().string() +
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
  Drawings sprites;
  sprites.AddTree(words[2]);
  ParticleAtlas atlas;
  for (const SourceLine& effect : effects) compileEffect(effect, sprites, data / "Prefabs/Effects", atlas);
  writeCompiled(data / "Effects" / source.filename(), readSource(source));
  atlas.Write(data / "Effects" / source.stem());
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
