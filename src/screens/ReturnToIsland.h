#pragma once

// Ends the player's visit to a screen: starts the HUD with nothing selected. A building that stayed selected would keep
// its context menu open, which hides the bubbles and time bars of all others.
void returnToIsland();
