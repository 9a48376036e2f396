#pragma once

// Moves a frame that is lower than the window from its bottom to its middle, and paints black bars above and below. The
// OpenGL state is left as it was found.
void centreFrameInWindow(int width, int frameHeight, int windowHeight);
