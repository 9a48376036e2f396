#pragma once
#include "engine/drawing/backends/Graphics.h"

// Draws, and counts it in the statistics of the frame.
void countedDraw(const Graphics::DrawCall& call);
