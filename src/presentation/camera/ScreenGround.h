#pragma once
#include <optional>

#include "engine/base/Maths.h"

// Picks the ground under a random point of a screen rectangle, given in viewport coordinates from 0 to 1. Returns
// nothing without a world.
std::optional<Vector3> pickRandomVisibleGround(Vector2 low, Vector2 high);
