#pragma once
#include "economy/Person.h"

class SVGImage;

inline constexpr const char* kAnonymousPortrait = "SVG/PNG/HUD_Icon_Population.png";

// A villager who has just arrived has no character model yet, and gets the anonymous portrait.
void showPortrait(SVGImage& image, const Person& person);
