#pragma once
#include <string>

#include "engine/objects/SceneObject.h"

// Rain, snow and leaves in front of the camera, and rain splashes on the ground. After a weather change the old
// effect's particles finish falling.
class WeatherVFX : public Component {
 public:
  void OnStep() override;

  void ProcessRainDrops();                            // the splashes of one frame
  static void SpawnRainDrop(float xPos, float zPos);  // on the ground below this pixel

 private:
  void FollowCamera();
  void ChangeWeather();

  std::string m_CurrentWeather;
  Ref<SceneObject> m_WeatherVFX, m_ToRemoveVFX;  // the current and the outgoing effect
  float m_ForwardOffset = 0;                     // units ahead of the camera
  float m_RainImpactRate = 0, m_RainDropTimer = 0, m_NextRainDropTime = 0;
};
