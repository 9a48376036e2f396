#pragma once
#include "synthesis/Stage.h"

// Loudness in LUFS, pauses left out. A sound shorter than the ear's 0.4 s counts as if silence followed.
double loudness(const Stage& stage, bool mono = false);

// Adds a layer of a sound at a given loudness, whatever it is made of: mixing by ear, in numbers.
template <class Fill>
void layer(Stage& stage, double lufs, Fill fill) {
  Stage own(stage.Seconds(), stage.span.ring);
  fill(own);
  stage.Add(own, decibels(lufs - loudness(own)));
}

// Holds peaks under the ceiling with a gain that bends down before each and back after it.
void limit(Stage& stage, double ceiling);
