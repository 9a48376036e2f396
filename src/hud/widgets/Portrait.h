#pragma once
#include "economy/PeopleManager.h"

class SVGImage;

inline constexpr const char* kAnonymousPortrait = "SVG/PNG/HUD_Icon_Population.png";

// A villager who has only just arrived has no look yet, and gets the anonymous portrait.
void showPortrait(SVGImage& image, const PeopleManager::Person& person);
