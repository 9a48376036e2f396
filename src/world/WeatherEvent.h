#pragma once
#include <memory>
#include <string>

// One kind of weather, usually a row of the weather table. The tutorial creates its own storm.
struct WeatherEvent {
  std::string m_ID;
  int m_MinXPLVL = 0;
  bool m_IsSpecialEvent = false;           // a storm, which has a timer of its own and damages buildings
  bool m_AllowsGathering = true;           // the player may gather the villagers at the camp fire during this event
  std::string m_VFX, m_HUDAlert, m_2DVFX;  // the world effect, the HUD alert and the screen overlay effect; "" for none
  float m_VFXCameraOffset = 1;             // the distance of the world effect from the camera
  std::string m_CloudShadow = "WorldEffects/CloudMap";
  float m_RainImpactRate = 0, m_CloudShadowSpeed = 0.001f, m_WellBeing = 0;
  bool m_LightShafts = false;
  std::string m_Audio;
  bool m_Fog = false, m_Lightning = false;
  float m_FogSpeed = 0.01f;
  float m_SkyLightIntensity = 0;  // 0 keeps the normal intensity
  int m_WindPower = 1, m_SeaPower = 1;
  float m_MinTimeSeconds = -1, m_MaxTimeSeconds = -1;  // seconds of play time
  float m_DamagePerSecond = 0;                         // hit points for each affected building
  bool m_EnabledInSpring = true, m_EnabledInSummer = true, m_EnabledInAutumn = true, m_EnabledInWinter = true;
};
using WeatherPtr = std::shared_ptr<const WeatherEvent>;
