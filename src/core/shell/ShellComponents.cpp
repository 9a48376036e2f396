#include "core/shell/ShellComponents.h"

#include "core/framework/PlatformUtils.h"
#include "core/shell/BuildVersionMarker.h"
#include "core/shell/DebugFollowTerrainHeight.h"
#include "core/shell/DebugTools.h"
#include "core/shell/DeveloperMenu.h"
#include "core/shell/Engine.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "core/shell/SubSceneRoot.h"
#include "engine/objects/ComponentTypes.h"

void addShellComponents() {
  ComponentTypes::Add<Game>("Game");
  ComponentTypes::Add<Engine>("Engine");
  ComponentTypes::Add<PlatformUtils>("PlatformUtils");
  ComponentTypes::Add<BuildVersionMarker>("BuildVersionMarker");
  ComponentTypes::Add<DeveloperMenu>("DeveloperMenu");
  ComponentTypes::Add<SubSceneRoot>("SubSceneRoot");
  ComponentTypes::Add<GameWorld>("GameWorld");
  ComponentTypes::Add<DebugTools>("DebugTools");
  ComponentTypes::Add<DebugFollowTerrainHeight>("DebugFollowTerrainHeight");
}
