#pragma once
#include <string>

#include "synthesis/StereoBuffer.h"

// Writes Ogg Vorbis; `quality` goes from 0 to 1.
void save(const StereoBuffer& buffer, bool mono, double quality, const std::string& path);
