#include "villagers/VillagerComponents.h"

#include "presentation/MeshSequencer.h"
#include "presentation/SkinnedCharacterAnimation.h"
#include "villagers/AIAnimal.h"
#include "villagers/AIVisitMarker.h"
#include "villagers/FishingBoat.h"
#include "villagers/FishingJetty.h"

void addVillagerComponents() {
  ComponentTypes::Add<AICharacter>("AICharacter");
  ComponentTypes::Add<AIAnimal>("AIAnimal");
  ComponentTypes::Add<AIVisitMarker>("AIVisitMarker");
  ComponentTypes::Add<FishingBoat>("FishingBoat");
  ComponentTypes::Add<FishingJetty>("FishingJetty");
  ComponentTypes::Add<MeshSequencer>("MeshSequencer");
  ComponentTypes::Add<SkinnedCharacterAnimation>("SkinnedCharacterAnimation");
}
