#include "engine/ground/Colliders.h"
#include "engine/objects/ComponentTypes.h"

void addEngineComponents() {
  ComponentTypes::Add<BoxCollider>("BoxCollider");
  ComponentTypes::Add<MeshCollider>("MeshCollider");
}
