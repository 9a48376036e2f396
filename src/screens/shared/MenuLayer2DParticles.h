#pragma once
#include <string>

#include "Kiv/Menus/MenuLayer.h"

class SVGParticleSystem;

// Shows the screen-space particle effect of the current weather, such as raindrops or leaves in front of the camera.
class MenuLayer2DParticles : public MenuLayer {
 public:
  bool Initialize() override;
  void Process() override;

 private:
  SVGParticleSystem* m_WeatherParticleSystem = nullptr;
  std::string m_CurrentWeather2DVFX;
};
