#include "core/shell/DebugFollowTerrainHeight.h"

#include "core/shell/GameWorld.h"

void DebugFollowTerrainHeight::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world) return;
  Vector3 position = GetObject().GetPosition();
  position.y = world->GetTerrainHeight(position.x, position.z);
  GetObject().SetPosition(position);
}
