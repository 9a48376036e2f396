#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// Wind noise. Stronger gusts raise its pitch and volume. High sharpness gives a howling sound.
Signal wind(Span span, const Signal& gust, double lowHz, double highHz, double sharpness, uint32_t seed);

// Rustling leaves, whose volume follows the gusts.
Signal leaves(Span span, const Signal& gust, double hz, double dryness, uint32_t seed);

// Adds quiet continuous noise, so that pauses between other sounds are not completely silent.
void addAir(StereoBuffer& buffer, double hz, double top, double sharpness, double bend, SoundRandom& random);

void addLeaves(StereoBuffer& buffer, double hz, double dryness, double bend, SoundRandom& random);
