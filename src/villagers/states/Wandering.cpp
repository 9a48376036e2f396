/*
 * Supplies the random choices behind idle behaviour, namely which animation plays next and where
 * to walk, and a manual override by pointer.
 */
#include "villagers/states/Wandering.h"

#include "core/shell/GameWorld.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/input/Input.h"
#include "villagers/characters/AICharacter.h"

void IdleLoop::Begin() { m_IdleLoopCounter = Random::Range(2, 10); }

AnimationMappings::AnimationID IdleLoop::Next() {
  // A counter of 3 gives two plain animations and then a special one, after which a new, usually
  // shorter run is drawn.
  if (--m_IdleLoopCounter > 0) return AnimationMappings::Idle;
  m_IdleLoopCounter = Random::Range(2, 5);
  return Random::Range(0, 100) < 40 ? AnimationMappings::Idle_Special : AnimationMappings::Idle_Special2;
}

std::optional<Vector3> pickVisiblePoint() {
  constexpr float kLowestGround = 1;
  const GameWorld* world = GameWorld::GetInstance();
  if (!world) return std::nullopt;
  const float x = Random::Range(0.f, float(Drawing::GetWidth())), y = Random::Range(0.f, float(Drawing::GetHeight()));
  // Starting from a screen point keeps the destination within the player's current view.
  const Vector3 point = world->GetTerrainPosUnderTouch({x, y});
  return point.y > kLowestGround ? std::optional(point) : std::nullopt;
}

bool followPointer(AICharacter& character) {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !Input::IsMouseDown(0) || !Input::IsKeyHeld("Space")) return false;
  // Runs again at each call while both are held, so the target keeps up with the pointer.
  character.MoveToLocation(world->GetTerrainPosUnderTouch(Input::GetMousePosition()));
  return true;
}
