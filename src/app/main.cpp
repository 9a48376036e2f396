#include <cstdio>

#include "Kiv/Menus/MenuComponents.h"
#include "app/Demo.h"
#include "core/shell/ShellComponents.h"
#include "engine/app/GameLoop.h"
#include "engine/objects/Scenes.h"
#include "presentation/PresentationComponents.h"
#include "villagers/VillagerComponents.h"
#include "world/WorldComponents.h"

int main(int count, char** arguments) {
  ProgramOptions options;
  options.data = TAVRIN_DATA;
  std::string error;
  if (!options.Read(count, arguments, error)) {
    std::fprintf(stderr, "tavrin: %s\n", error.c_str());
    return 2;
  }
  if (options.help) {
    std::fputs(ProgramOptions::GetHelp().c_str(), stdout);
    return 0;
  }
  addMenuComponents();
  addShellComponents();
  addWorldComponents();
  addPresentationComponents();
  addVillagerComponents();
  addDemoComponents();
  return GameLoop::Run(options, [] { Scenes::LoadNow("Main"); });
}
