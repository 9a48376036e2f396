#include "villagers/VillagerComponents.h"

#include "engine/objects/ComponentTypes.h"
#include "villagers/AIVisitMarker.h"

void addVillagerComponents() { ComponentTypes::Add<AIVisitMarker>("AIVisitMarker"); }
