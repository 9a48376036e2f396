/*
 * Registers component classes under text names, one call per class.
 */
#include "villagers/VillagerComponents.h"

#include "engine/objects/ComponentTypes.h"
#include "presentation/characters/MeshSequencer.h"
#include "presentation/characters/SkinnedCharacterAnimation.h"
#include "villagers/characters/AIAnimal.h"
#include "villagers/characters/AIVisitMarker.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/fishing/FishingBoat.h"
#include "villagers/fishing/FishingJetty.h"
#include "villagers/fishing/FishingSpot.h"
#include "villagers/jobs/CraftingBuilding.h"
#include "villagers/jobs/ScavengableBuilding.h"

// The compiler does not compare the strings with the classes, so renaming a class leaves its
// registered name as it was. A new component type needs its own line here.
void addVillagerComponents() {
  ComponentTypes::Add<AICharacter>("AICharacter");
  // Registered separately although it derives from AICharacter, because AIManager looks for this
  // exact component on an animal's template.
  ComponentTypes::Add<AIAnimal>("AIAnimal");
  ComponentTypes::Add<AIVisitMarker>("AIVisitMarker");
  ComponentTypes::Add<MeshSequencer>("MeshSequencer");
  ComponentTypes::Add<SkinnedCharacterAnimation>("SkinnedCharacterAnimation");
  // This type and the next two have no include of their own here; their definitions arrive through
  // the other headers.
  ComponentTypes::Add<HarvestableBuilding>("HarvestableBuilding");
  ComponentTypes::Add<WaterSource>("WaterSource");
  ComponentTypes::Add<ForestEntryPoint>("ForestEntryPoint");
  ComponentTypes::Add<FishingSpot>("FishingSpot");
  ComponentTypes::Add<FishingBoat>("FishingBoat");
  ComponentTypes::Add<BoatWaypoint>("BoatWaypoint");
  ComponentTypes::Add<FishingJetty>("FishingJetty");
  ComponentTypes::Add<CraftingBuilding>("CraftingBuilding");
  ComponentTypes::Add<ScavengableBuilding>("ScavengableBuilding");
  ComponentTypes::Add<BoatHouse>("BoatHouse");
}
