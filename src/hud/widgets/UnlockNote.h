#pragma once
#include <string>

class SVGText;

// Writes at which player level a resource is introduced, or "?" when no level does. The note is hidden once the player
// has reached the level.
void showUnlockLevel(SVGText& note, const std::string& resourceId);
