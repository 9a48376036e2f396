#pragma once

// Adds the components of the main scene and of the island itself. Safe to call again.
void addShellComponents();
