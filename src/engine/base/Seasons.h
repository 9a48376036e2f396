#pragma once
#include <array>

// How all tables and texts call the seasons, in the order of the year.
inline constexpr std::array kSeasonNames{"Spring", "Summer", "Autumn", "Winter"};
