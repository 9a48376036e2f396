#pragma once
#include <optional>
#include <string>

#include "engine/base/Maths.h"

// Things that a player finds by looking at the build menu and the island.
class VisibleTargets {
 public:
  // The name for Screen of a building's card ("Card3"); "" unless it is well inside the list's window.
  static std::string FindCard(const std::string& databaseId);
  static Vector2 GetGridSize(const std::string& databaseId);
  // A place for a building of that size, as near to the middle of the screen as possible.
  static std::optional<Vector3> FindFreeGround(Vector2 gridSize);
  static std::optional<Vector3> FindFreeGround(Vector2 gridSize, Vector3 middle, int reach);  // within so many cells
  // In pixels: a bubble over something that can be collected.
  static std::optional<Vector2> FindBubble();
};
