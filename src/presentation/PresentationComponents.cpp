#include "presentation/PresentationComponents.h"

#include "presentation/FogOfWar.h"
#include "presentation/IslandView.h"
#include "presentation/Scenery.h"
#include "presentation/TerrainTier.h"
#include "presentation/WorldMood.h"

void addPresentationComponents() {
  ComponentTypes::Add<TerrainTier>("TerrainTier");
  ComponentTypes::Add<FogOfWar>("FogOfWar");
  ComponentTypes::Add<IslandView>("IslandView");
  ComponentTypes::Add<Scenery>("Scenery");
  ComponentTypes::Add<WorldMood>("WorldMood");
}
