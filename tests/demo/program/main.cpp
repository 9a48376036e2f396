#include <cstdio>

#include "BuildPaths.h"
#include "core/shell/GameComponents.h"
#include "demo/program/Demo.h"
#include "engine/app/GameLoop.h"
#include "engine/files/Files.h"
#include "engine/objects/ObjectTemplate.h"

// The scene is read from the source tree, because it is not part of the game's data.
static void loadDemoScene() {
  const std::string path = sourceFolder() + "/tests/demo/program/Demo.objects";
  for (const ObjectTemplate& root : ObjectTemplate::ReadScene(files::read(path).value(), path)) root.Make(nullptr);
}

// Takes the same options as the game.
int main(int count, char** arguments) {
  ProgramOptions options;
  options.data = dataFolder();
  std::string error;
  if (!options.Read(count, arguments, error)) {
    std::fprintf(stderr, "engine_demo: %s\n", error.c_str());
    return 2;
  }
  if (options.help) {
    std::fputs(ProgramOptions::GetHelp().c_str(), stdout);
    return 0;
  }
  addGameComponents();
  addDemoComponents();
  return GameLoop::Run(options, loadDemoScene);
}
