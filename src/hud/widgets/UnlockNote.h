#pragma once
#include <string>

class SVGText;

// Writes at which player level a resource arrives, "?" when at none. The note is hidden once the player has that level.
void showUnlockLevel(SVGText& note, const std::string& resourceId);
