#pragma once
#include "synthesis/StereoBuffer.h"

// The gated loudness in LUFS. Sounds shorter than one 0.4 s block are padded with silence.
double loudness(const StereoBuffer& buffer, bool mono = false);

// Mixes in a layer, which `fill` renders, at the given loudness.
template <class Fill>
void layer(StereoBuffer& buffer, double lufs, Fill fill) {
  StereoBuffer own(buffer.Seconds(), buffer.span.loops);
  fill(own);
  buffer.Add(own, decibels(lufs - loudness(own)));
}

// A look-ahead limiter that keeps all peaks below `ceiling`.
void limit(StereoBuffer& buffer, double ceiling);
