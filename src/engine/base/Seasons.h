#pragma once
#include <array>

// The season names used in all tables and texts, in calendar order.
inline constexpr std::array kSeasonNames{"Spring", "Summer", "Autumn", "Winter"};
