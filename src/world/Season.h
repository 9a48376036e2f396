#pragma once

// Saves hold these numbers, and the tables list the seasons in this order.
enum class Season { eSpring = 0, eSummer = 1, eAutumn = 2, eWinter = 3, eUnknown = 4 };

constexpr Season seasonAfter(Season season) { return Season((int(season) + 1) % 4); }
