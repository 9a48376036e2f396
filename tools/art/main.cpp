#include <filesystem>
#include <iostream>

#include "ArtDefinitions.h"
#include "Drawings.h"
#include "TexturePage.h"
#include "ToolFiles.h"
#include "engine/base/Wildcard.h"
#include "engine/drawing/textures/Png.h"

namespace fs = std::filesystem;

namespace {

const char* kUsage = R"(artc SOURCE OUT [FOLDER...]

Writes the texture pages and loose images that a .art source defines below OUT. Takes the drawings from the folder of the
source and from further folders.
)";

void writeLoose(const ArtDefinitions::LooseImages& definition, const Drawings& drawings, const fs::path& out) {
  fs::create_directories(out / definition.path);
  for (auto& pattern : definition.names) {
    bool found = false;
    for (auto& name : drawings.All()) {
      if (!matchesWildcard(name, pattern)) continue;
      found = true;
      const PixelFile image = toPixels(drawings.Paint(name, definition.size));
      const std::string path = out / definition.path / name;
      if (definition.packed)
        writePixels(image, path + ".pixels");
      else
        writePng(image, path + ".png");
    }
    if (!found) throw SourceError(definition.line, "no drawing is called \"" + pattern + "\"");
  }
}

void writeCopies(const ArtDefinitions::Copy& definition, const fs::path& folder, const fs::path& out) {
  const fs::path from = folder / definition.folder, to = out / definition.path;
  fs::create_directories(to);
  if (!definition.packed) return fs::copy(from, to, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
  for (const fs::path& file : fs::directory_iterator(from)) {
    PngImage png;
    if (!png.Read(readSource(file))) throw SourceError(file, 0, "is not a PNG image");
    writePixels(PixelFile::From(png), to / file.filename().replace_extension(".pixels"));
  }
}

void compile(const fs::path& source, const fs::path& out, const std::vector<std::string>& more) {
  const fs::path folder = source.parent_path();
  ArtDefinitions definitions;
  definitions.Read(source);
  Drawings drawings;
  drawings.AddTree(folder);
  for (auto& root : more) drawings.AddTree(root);
  for (auto& page : definitions.pages) TexturePage(page, drawings).Write(out / page.path);
  for (auto& loose : definitions.loose) writeLoose(loose, drawings, out);
  for (auto& copy : definitions.copies) writeCopies(copy, folder, out);
}

}  // namespace

int main(int count, char** words) {
  if (count < 3) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    compile(words[1], words[2], {words + 3, words + count});
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
