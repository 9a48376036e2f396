#pragma once
#include <optional>
#include <string>

#include "engine/base/Maths.h"

class Building;

// Finds targets for touches that are visible to a player in the build menu and on the island.
class VisibleTargets {
 public:
  // The entity name of a building's card ("Card3"), or "" unless the card is well inside the list's window.
  static std::string FindCard(const std::string& databaseId);
  static Vector2 GetGridSize(const std::string& databaseId);
  // A valid position for a building of that size, as near to the centre of the screen as possible.
  static std::optional<Vector3> FindFreeGround(Vector2 gridSize);
  static std::optional<Vector3> FindFreeGround(Vector2 gridSize, Vector3 centre, int maxCells);
  // The screen position of a harvest bubble that can be tapped.
  static std::optional<Vector2> FindBubble();
  // The bubble with which a building's finished job is collected, and the point of the screen to which it belongs.
  static bool HasBubble(const Building& building);
  static Vector2 GetBubbleAnchor(const Building& building);
};
