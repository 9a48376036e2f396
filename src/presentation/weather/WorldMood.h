#pragma once
#include "engine/drawing/lighting/Atmosphere.h"
#include "engine/objects/SceneObject.h"

// Sets the Atmosphere from the season and blends it towards the storm preset in bad weather: darker and colder, with
// wet ground, a rough sea and brighter lamps.
class WorldMood : public Component {
 public:
  void OnStart() override;
  void OnStep() override;

  // What the weather changes, each from 0 to 1.
  struct Weather {
    float gloom = 0, wind = 0, wet = 0;
  };
  static Weather GetWeather();
  static Atmosphere Mix(int season, const Weather& weather);

 private:
  int m_season = -1;
  Weather m_weather;
};
