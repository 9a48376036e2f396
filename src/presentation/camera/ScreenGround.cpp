/*
 * Turns a random viewport point into pixels and asks the world for the terrain there.
 */
#include "presentation/camera/ScreenGround.h"

#include "core/shell/GameWorld.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"

std::optional<Vector3> pickRandomVisibleGround(Vector2 low, Vector2 high) {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world) return {};
  const float x = Random::Range(low.x, high.x), y = Random::Range(low.y, high.y);
  // In a window 1280 wide, x = 0.5 becomes pixel 640.
  return world->GetTerrainPosUnderTouch({x * float(Drawing::GetWidth()), y * float(Drawing::GetHeight())});
}
