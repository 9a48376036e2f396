#pragma once
#include <array>
#include <vector>

#include "Landform.h"

// A convex piece of a triangle, some of whose points may lie in a row.
using Slice = std::vector<Spot>;

// Every rock face that crosses a triangle cuts it along its bands, the coast first, then from the highest tier down.
std::vector<Slice> cutAlongFaces(const Slice& triangle, const Landform& land);
std::vector<std::array<const Spot*, 3>> inTriangles(const Slice& slice);
