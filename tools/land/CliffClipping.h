#pragma once
#include <array>
#include <vector>

#include "TerrainShape.h"

// A convex part of a triangle. It may have collinear points.
using ClippedPolygon = std::vector<TerrainSample>;

// Splits a triangle along the colour bands of every cliff that crosses it: first the coast, then the tiers from the
// highest down.
std::vector<ClippedPolygon> clipAtCliffs(const ClippedPolygon& triangle, const TerrainShape& land);
std::vector<std::array<const TerrainSample*, 3>> triangulate(const ClippedPolygon& polygon);
