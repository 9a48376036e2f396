#pragma once

// Registers the components of all subsystems, so that every scene and template can be created. Safe to call again.
void addGameComponents();
