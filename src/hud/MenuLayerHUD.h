#pragma once
#include "engine/base/Maths.h"

// The main screen of the game: wallet, level, compass, weather.
class MenuLayerHUD {
 public:
  static inline Vector3 s_XPCollectWorldPos{0};
  static inline Vector2 s_PremiumIconPos{0}, s_CoinIconPos{0};
  static bool s_ShowCompassAndWeather;
};
