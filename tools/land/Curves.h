#pragma once
#include <vector>

#include "engine/base/Maths.h"

// Lines and closed curves on the ground plane, and pictures of numbers that belong to places on it.

// Cuts the corners of an open line twice.
std::vector<Vector2> withRoundCorners(std::vector<Vector2> line);
// A closed curve through the given points.
std::vector<Vector2> curveThrough(const std::vector<Vector2>& points);
float distanceToLine(const std::vector<Vector2>& line, bool isClosed, Vector2 place);
bool isInside(const std::vector<Vector2>& curve, Vector2 place);
// Fills a closed curve that does not cross itself with triangles: numbers of its points, clockwise seen from above.
std::vector<uint32_t> fillCurve(const std::vector<Vector2>& curve);

// Turns a square picture into squared distances, in texels, to its nearest zero; all other values have to be huge.
void measureDistances(std::vector<float>& picture, int side);
// Each texel becomes the mean of the square that reaches `reach` texels from it.
void blur(std::vector<float>& picture, int side, int reach);
