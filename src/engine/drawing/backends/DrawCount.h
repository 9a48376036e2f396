#pragma once
#include "engine/drawing/backends/Graphics.h"

// Issues a draw call and adds it to the frame statistics.
void countedDraw(const Graphics::DrawCall& call);
