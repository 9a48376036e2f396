#pragma once

// The main screen of the game: wallet, level, compass, weather.
class MenuLayerHUD {
 public:
  static bool s_ShowCompassAndWeather;
};
