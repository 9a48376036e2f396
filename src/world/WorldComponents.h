#pragma once

// Adds the buildings that templates name. Safe to call again.
void addWorldComponents();
