#pragma once
#include <memory>
#include <string>

// A kind of weather: one row of the weather table. Developers and lessons may make one of their own.
struct WeatherEvent {
  std::string m_ID;
  int m_MinXPLVL = 0;
  bool m_IsSpecialEvent = false;           // a storm: it comes on its own clock and damages buildings
  bool m_AllowsGathering = true;           // during a storm the player may call everybody to the fire
  std::string m_VFX, m_HUDAlert, m_2DVFX;  // the world effect, the HUD alert and the screen overlay effect; "" for none
  float m_VFXCameraOffset = 1;             // how far ahead of the camera it rains
  std::string m_CloudShadow = "WorldEffects/CloudMap";
  float m_RainImpactRate = 0, m_CloudShadowSpeed = 0.001f, m_WellBeing = 0;
  bool m_LightShafts = false;
  std::string m_Audio;
  bool m_Fog = false, m_Lightning = false;
  float m_FogSpeed = 0.01f;
  float m_SkyLightIntensity = 0;  // 0 keeps the normal intensity
  int m_WindPower = 1, m_SeaPower = 1;
  float m_MinTimeSeconds = -1, m_MaxTimeSeconds = -1;  // seconds of play time
  float m_DamagePerSecond = 0;                         // hit points, to each building that it has chosen
  bool m_EnabledInSpring = true, m_EnabledInSummer = true, m_EnabledInAutumn = true, m_EnabledInWinter = true;
};
using WeatherPtr = std::shared_ptr<const WeatherEvent>;
