#pragma once

// Adds the components of all floors, so that every scene and template of the game can be made. Safe to call again.
void addGameComponents();
