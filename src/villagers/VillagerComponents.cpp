#include "villagers/VillagerComponents.h"

#include "presentation/MeshSequencer.h"
#include "presentation/SkinnedCharacterAnimation.h"
#include "villagers/AIAnimal.h"
#include "villagers/AIVisitMarker.h"
#include "villagers/FishingBoat.h"

void addVillagerComponents() {
  ComponentTypes::Add<AICharacter>("AICharacter");
  ComponentTypes::Add<AIAnimal>("AIAnimal");
  ComponentTypes::Add<AIVisitMarker>("AIVisitMarker");
  ComponentTypes::Add<FishingBoat>("FishingBoat");
  ComponentTypes::Add<MeshSequencer>("MeshSequencer");
  ComponentTypes::Add<SkinnedCharacterAnimation>("SkinnedCharacterAnimation");
}
