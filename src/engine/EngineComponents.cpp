#include "engine/ground/Colliders.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/walking/Walking.h"

void addEngineComponents() {
  ComponentTypes::Add<BoxCollider>("BoxCollider");
  ComponentTypes::Add<MeshCollider>("MeshCollider");
  ComponentTypes::Add<AudioListener>("AudioListener");
  ComponentTypes::Add<AudioSource>("AudioSource");
  ComponentTypes::Add<WalkingObstacle>("WalkingObstacle");
  ComponentTypes::Add<WalkingAgent>("WalkingAgent");
}
