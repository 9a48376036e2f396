#pragma once

// Registers the component types of all subsystems, which scenes and templates refer to by name. May be called
// repeatedly.
void addGameComponents();
