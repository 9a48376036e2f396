#pragma once
class SVGText;

// Writes at which player level a resource comes, or "?" when no level brings it (0 or less). The note is hidden once
// the player has reached the level.
void showUnlockLevel(SVGText& note, int level);
