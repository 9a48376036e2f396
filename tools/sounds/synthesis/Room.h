#pragma once
#include "synthesis/Stage.h"

// Puts the stage into a room; `wet` is how much of the walls is heard.
void addRoom(Stage& stage, double seconds, double brightness, double wet);
