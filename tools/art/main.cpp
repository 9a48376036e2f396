#include <filesystem>
#include <iostream>

#include "ArtRecipes.h"
#include "Drawings.h"
#include "TexturePage.h"
#include "engine/drawing/textures/Png.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {

const char* kUsage = R"(artc RECIPE OUT [FOLDER...]

Turns the drawings beside a .art source, and those in further folders, into the texture pages and pictures that the source
asks for, below OUT.
)";

void writeLoose(const ArtRecipes::Loose& recipe, const Drawings& drawings, const fs::path& out) {
  fs::create_directories(out / recipe.path);
  for (auto& pattern : recipe.names) {
    bool found = false;
    for (auto& name : drawings.All()) {
      if (!fitsPattern(name, pattern)) continue;
      found = true;
      const PixelFile picture = toPixels(drawings.Paint(name, recipe.size));
      const std::string path = out / recipe.path / name;
      recipe.packed ? writePixels(picture, path + ".pixels") : writePng(picture, path + ".png");
    }
    if (!found) throw SourceError(recipe.line, "no drawing is called \"" + pattern + "\"");
  }
}

void writeCopies(const ArtRecipes::Copy& recipe, const fs::path& folder, const fs::path& out) {
  const fs::path from = folder / recipe.folder, to = out / recipe.path;
  fs::create_directories(to);
  if (!recipe.packed) return fs::copy(from, to, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
  for (const fs::path& file : fs::directory_iterator(from)) {
    PngImage png;
    if (!png.Read(files::read(file).value_or(""))) throw SourceError(file, 0, "is no PNG picture");
    writePixels(PixelFile::From(png), to / file.filename().replace_extension(".pixels"));
  }
}

void compile(const fs::path& source, const fs::path& out, const std::vector<std::string>& more) {
  const fs::path folder = source.parent_path();
  ArtRecipes recipes;
  recipes.Read(source);
  Drawings drawings;
  drawings.AddTree(folder);
  for (auto& root : more) drawings.AddTree(root);
  for (auto& page : recipes.pages) {
    fs::create_directories((out / page.path).parent_path());
    TexturePage(page, drawings).Write(out / page.path);
  }
  for (auto& loose : recipes.loose) writeLoose(loose, drawings, out);
  for (auto& copy : recipes.copies) writeCopies(copy, folder, out);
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
