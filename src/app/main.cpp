/*
 * Starts the program: reads the options, applies the debugging switches, registers the components
 * and hands control to the game loop with a callback that loads the first scene.
 */
#include <cstdio>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/DeveloperMenu.h"
#include "core/shell/GameComponents.h"
#include "engine/app/Device.h"
#include "engine/app/GameLoop.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

int main(int count, char** arguments) {
  ProgramOptions options;
  options.data = Device::GetProgramFolder() + "/data";
  std::string error;
  if (!options.Read(count, arguments, error)) {
    std::fprintf(stderr, "tavrin: %s\n", error.c_str());
    return 2;
  }
  if (options.help) {
    std::fputs(ProgramOptions::GetHelp().c_str(), stdout);
    return 0;
  }
  if (options.verbose) Kiv::Debug::s_Verbosity = Kiv::Debug::eEverything;
  if (options.developer) DeveloperMenu::s_IsAllowed = true;
  addGameComponents();
  return GameLoop::Run(options, [] {
    // The scene can load and yet leave no menu root, so that is checked separately and reported as
    // missing interface data.
    if (!Scenes::LoadNow("Main"))
      Device::Abort("The game's data is missing from " + Resources::GetFolder() + ".");
    else if (!MenuRoot::Instance())
      Device::AbortWithoutData("Prefabs/Interface.objects");
  });
}
