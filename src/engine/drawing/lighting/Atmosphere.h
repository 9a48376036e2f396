#pragma once
#include <string>

#include "engine/base/Maths.h"

// The world's lighting and weather parameters. World.moods defines a preset ("mood") for each season and for bad
// weather; two presets can be blended for a transition.
struct Atmosphere {
  int season = 1;                       // the palette's row
  float sunYaw = -128, sunHeight = 47;  // azimuth and elevation, degrees
  // Linear colours; 1 is full intensity.
  Vector3 sun{1.28f, 1.12f, .86f}, sky{.40f, .48f, .68f}, ground{.60f, .48f, .32f};
  Vector3 haze{.50f, .70f, .82f};  // gamma space
  float hazeStart = 44, hazeRange = 110, maxHaze = .42f;
  float wind = .15f, snow = 0, wet = 0, night = 0;
  float exposure = .92f, saturation = .98f, contrast = .22f, vignette = .55f, glow = .9f;
  Vector3 sea[4];  // from shallow to deep, gamma space
  float waves = .07f, crests = 0, glints = 1;

  Vector3 GetSunDirection() const;  // points towards the sun

  // Finds a preset by name. For an unknown name it logs an error and returns the first preset.
  static const Atmosphere& Find(const std::string& name);
  // Interpolates everything except the season and the sun's direction, which are taken from `from`: moving the sun
  // would redraw the whole shadow map every frame.
  static Atmosphere Mix(const Atmosphere& from, const Atmosphere& to, float fraction);
};
