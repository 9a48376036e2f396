#pragma once

// Registers the classes of all the game's layers and buttons, so that menu lists can name them. Safe to call again.
void addGameLayers();
