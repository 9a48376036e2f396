#pragma once
#include <optional>

#include "engine/base/Maths.h"

// The ground at a random point of the picture between two corners, told as shares of its width and height; none where
// there is no world.
std::optional<Vector3> pickGroundOnScreen(Vector2 low, Vector2 high);
