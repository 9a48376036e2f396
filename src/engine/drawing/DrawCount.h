#pragma once
#include "engine/drawing/Graphics.h"

// Draws, and counts it in the statistics of the frame.
void countedDraw(const Graphics::DrawCall& call);
