#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// Wind through something: the stronger the gust, the higher and louder it sings. A sharp band howls, a blunt one
// blows.
Signal wind(Span span, const Signal& gust, double lowHz, double highHz, double sharpness, uint32_t seed);

// Leaves in the wind: every gust lets them rub and patter against each other.
Signal leaves(Span span, const Signal& gust, double hz, double dryness, uint32_t seed);

// Soft air that is always there, so that no pause is dead.
void addAir(Stage& stage, double hz, double top, double sharpness, double bend, RandomSequence& random);

void addLeaves(Stage& stage, double hz, double dryness, double bend, RandomSequence& random);
