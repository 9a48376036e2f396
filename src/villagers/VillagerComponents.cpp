#include "villagers/VillagerComponents.h"

#include "presentation/MeshSequencer.h"
#include "presentation/SkinnedCharacterAnimation.h"
#include "villagers/AIVisitMarker.h"

void addVillagerComponents() {
  ComponentTypes::Add<AIVisitMarker>("AIVisitMarker");
  ComponentTypes::Add<MeshSequencer>("MeshSequencer");
  ComponentTypes::Add<SkinnedCharacterAnimation>("SkinnedCharacterAnimation");
}
