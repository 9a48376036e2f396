#include "core/shell/DebugFollowTerrainHeight.h"

#include "core/shell/GameWorld.h"

void DebugFollowTerrainHeight::OnStep() { GetObject().SetPosition(GameWorld::PutOnTerrain(GetObject().GetPosition())); }
