#pragma once
#include <string>

#include "engine/drawing/Renderer.h"

// The shadows of clouds, drawn for the cloud camera alone. They drift over the island as fast as the weather says; new
// weather brings other clouds, which take four seconds to replace the old ones.
class ScrollingClouds : public Component {
 public:
  static void Describe(ComponentFields<ScrollingClouds>& fields);
  void OnStart() override;
  void OnStep() override;

  Vector2 m_ScrollDir{1, 0};
  float m_ScrollSpeed = .003f;    // textures a second, until the weather says otherwise
  std::string m_SecondaryClouds;  // path from the parent to the object that shows the clouds of before

 private:
  void Scroll();
  void ChangeClouds();
  void Fade();

  static Vector2 m_offset;    // of the texture
  std::string m_WeatherID;    // whose clouds are shown
  float m_secondaryFade = 0;  // how much is left of the clouds of before
  Ref<Renderer> m_Clouds, m_Secondary;
};
