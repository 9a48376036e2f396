#pragma once

// Moves a frame that is lower than the window from the bottom to the middle of the window, and adds black bars above
// and below it. The OpenGL state is restored.
void centreFrameInWindow(int width, int frameHeight, int windowHeight);
