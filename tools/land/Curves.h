#pragma once
#include <vector>

#include "engine/base/Maths.h"

// Polylines and closed curves on the ground plane, and square grids of values.

// Rounds the corners of an open polyline.
std::vector<Vector2> roundCorners(std::vector<Vector2> line);
// Returns a smooth closed curve through the points.
std::vector<Vector2> curveThrough(const std::vector<Vector2>& points);
float distanceToLine(const std::vector<Vector2>& line, bool isClosed, Vector2 position);
bool isInside(const std::vector<Vector2>& curve, Vector2 position);
// Triangulates a closed curve. Returns point indices, clockwise seen from above, or nothing if the curve crosses
// itself.
std::vector<uint32_t> triangulateCurve(const std::vector<Vector2>& curve);

// Replaces each value by the squared distance, in texels, to the nearest 0. All other values must be very large.
void transformToDistances(std::vector<float>& grid, int side);
// A box blur with this radius in texels.
void blur(std::vector<float>& grid, int side, int radius);
