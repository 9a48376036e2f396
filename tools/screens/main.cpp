/*
 * Compiles a folder of .screen sources into scenes and menu lists, then reports what looks wrong
 * in them. Control runs from main to compile, which reads the shared style, builds all screens,
 * writes the results and only then runs the checks. Warnings therefore never hold back output. The
 * exit code is 2 for wrong arguments, 1 for errors or missing names and 0 otherwise.
 */
#include <algorithm>
#include <filesystem>
#include <iostream>

#include "MenuLists.h"
#include "Phrases.h"
#include "SceneWriter.h"
#include "ScreenBuilder.h"
#include "ScreenChecks.h"
#include "TextMeasurer.h"
#include "ToolFiles.h"

namespace fs = std::filesystem;
using namespace screens;

namespace {

const char* kUsage = R"(screenc SCREENS ART OUT [WORDS]

Turns the .screen sources of a folder into what the game reads:
  OUT/AssetManager/SVG/NAME.aeb   scene and animations of each screen
  OUT/UI/NAME.xml                 menu lists
ART is the folder of the images. With WORDS, the folder of the game's texts, every text is measured in every language with
the fonts in OUT/AssetManager/Fonts, and those that do not fit their box are reported. Errors stop the compiler, warnings
do not.
)";

// Returns all screens of a folder, or none when one of them has an error. Prints all errors.
std::vector<Screen> build(const fs::path& source, ScreenBuilder& builder) {
  std::vector<fs::path> files;
  for (auto& file : fs::directory_iterator(source))
    if (file.path().extension() == ".screen" && file.path().stem() != "style" && file.path().stem() != "menus")
      files.push_back(file.path());
  // The directory iterator has no fixed order; sorting gives the screens and messages the same
  // order on every run.
  std::sort(files.begin(), files.end());

  std::vector<Screen> screens;
  bool good = true;
  // The try block covers one file, so a bad source does not hide the errors of the files after it.
  // Exceptions other than SourceError leave the loop and end in main.
  for (auto& file : files) try {
      for (auto& screen : builder.Build(file)) screens.push_back(std::move(screen));
    } catch (const SourceError& error) {
      std::cerr << error.what() << '\n';
      good = false;
    }
  return good ? screens : std::vector<Screen>{};
}

Warnings check(const std::vector<Screen>& screens, const std::string& words, const fs::path& out) {
  Warnings warnings;
  for (auto& screen : screens) {
    checkBindings(screen, warnings);
    checkTouch(screen, warnings);
    checkLists(screen, warnings);
  }
  if (!words.empty()) {
    Phrases phrases;
    phrases.Read(words);
    const TextMeasurer measurer(out / "AssetManager/Fonts");
    for (auto& screen : screens) checkTexts(screen, phrases, measurer, warnings);
  }
  // std::unique removes only neighbours that are equal, so the sort has to come first.
  std::sort(warnings.begin(), warnings.end());  // the copies of a line give the same warnings
  warnings.erase(std::unique(warnings.begin(), warnings.end()), warnings.end());
  return warnings;
}

int compile(const fs::path& source, const std::string& art, const fs::path& out, const std::string& words) {
  ImageSizes imageSizes;
  imageSizes.AddFolder(art);
  ScreenBuilder builder(imageSizes);
  builder.ReadShared(source / "style.screen");
  const std::vector<Screen> screens = build(source, builder);
  // No screens means failure here, whether a source had an error or the folder holds none.
  if (screens.empty()) return 1;

  for (auto& screen : screens) writeCompiled(out / "AssetManager/SVG" / (screen.name + ".aeb"), writeScene(screen));
  MenuLists(source / "menus.screen").Write(screens, out / "UI");
  for (auto& warning : check(screens, words, out)) std::cerr << warning << '\n';

  Warnings missingNames;
  checkNames(screens, source / "required.txt", missingNames);
  for (auto& missing : missingNames) std::cerr << missing << '\n';
  // Missing names make the run fail although the files have been written by now.
  return missingNames.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  // The count includes the program name, so three or four arguments are accepted.
  if (count < 4 || count > 5) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    return compile(words[1], words[2], words[3], count > 4 ? words[4] : "");
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
