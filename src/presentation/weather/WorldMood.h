#pragma once
#include "engine/drawing/lighting/Atmosphere.h"
#include "engine/objects/ComponentTypes.h"

// Gives the world the light of its season and, as bad weather comes and goes, lets it pass into that of a storm: darker
// and colder, with wet ground, rough sea and fires that count.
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
