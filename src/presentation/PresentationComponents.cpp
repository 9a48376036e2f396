#include "presentation/PresentationComponents.h"

#include "presentation/FogOfWar.h"
#include "presentation/TerrainTier.h"

void addPresentationComponents() {
  ComponentTypes::Add<TerrainTier>("TerrainTier");
  ComponentTypes::Add<FogOfWar>("FogOfWar");
}
