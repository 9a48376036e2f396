#include "villagers/VillagerComponents.h"

#include "presentation/MeshSequencer.h"
#include "presentation/SkinnedCharacterAnimation.h"
#include "villagers/AIAnimal.h"
#include "villagers/AIVisitMarker.h"
#include "villagers/BoatHouse.h"
#include "villagers/CraftingBuilding.h"
#include "villagers/FishingBoat.h"
#include "villagers/FishingJetty.h"
#include "villagers/FishingSpot.h"
#include "villagers/ScavengableBuilding.h"

void addVillagerComponents() {
  ComponentTypes::Add<AICharacter>("AICharacter");
  ComponentTypes::Add<AIAnimal>("AIAnimal");
  ComponentTypes::Add<AIVisitMarker>("AIVisitMarker");
  ComponentTypes::Add<MeshSequencer>("MeshSequencer");
  ComponentTypes::Add<SkinnedCharacterAnimation>("SkinnedCharacterAnimation");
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
