#pragma once
#include <string>

#include "engine/drawing/Renderer.h"

// The cloud shadow layer, seen only by the CloudCamera. It scrolls at the weather's speed, and cross-fades over four
// seconds when the weather changes.
class ScrollingClouds : public Component {
 public:
  static void Describe(ComponentFields<ScrollingClouds>& fields);
  void OnStart() override;
  void OnStep() override;

  Vector2 m_ScrollDir{1, 0};
  float m_ScrollSpeed = .003f;    // UV units per second, until the weather sets it
  std::string m_SecondaryClouds;  // path from the parent to the object for the outgoing clouds

 private:
  void Scroll();
  void ChangeClouds();
  void Fade();

  static Vector2 m_offset;    // of the texture
  std::string m_WeatherID;    // whose clouds are shown
  float m_secondaryFade = 0;  // opacity of the outgoing clouds
  Ref<Renderer> m_Clouds, m_Secondary;
};
