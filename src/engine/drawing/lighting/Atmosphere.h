#pragma once
#include <string>

#include "engine/base/Maths.h"

// Light and weather of the world at one moment. World.moods tells the moods of the seasons and of bad weather; two of
// them can be mixed while one passes into the other.
struct Atmosphere {
  int season = 1;                       // row of the palette
  float sunYaw = -128, sunHeight = 47;  // where it stands, degrees
  // Linear light, 1 is full.
  Vector3 sun{1.28f, 1.12f, .86f}, sky{.40f, .48f, .68f}, ground{.60f, .48f, .32f};
  Vector3 haze{.50f, .70f, .82f};  // as it looks on the screen
  float hazeStart = 44, hazeRange = 110, mostHaze = .42f;
  float wind = .15f, snow = 0, wet = 0, night = 0;
  float exposure = .92f, saturation = .98f, contrast = .22f, vignette = .55f, glow = .9f;
  Vector3 sea[4];  // from the shore to the deep, as it looks on the screen
  float waves = .07f, crests = 0, glints = 1;

  Vector3 GetSunDirection() const;  // towards it

  // The mood of that name; the first one, with a line in the log, for one that is not there.
  static const Atmosphere& Find(const std::string& name);
  // Everything between `from` and `to` but for the season and the place of the sun, which stay those of `from`: moving
  // the sun would mean to paint the shadows of the whole island anew in every frame.
  static Atmosphere Mix(const Atmosphere& from, const Atmosphere& to, float share);
};
