#pragma once
#include <string>

#include "synthesis/Stage.h"

// Writes Ogg Vorbis; `quality` goes from 0 to 1.
void save(const Stage& stage, bool mono, double quality, const std::string& path);
