#pragma once

class SceneBinder;
class SVGEntity;
class SVGText;
struct FirstTouch;

// A display for developers: the current weather with the time to its next change, and a compass. Holding the compass
// turns the camera slowly to the north, and a double tap turns it at once.
class CompassAndWeather {
 public:
  void Bind(const SceneBinder& scene);
  void Show(bool isShown);  // every frame
  void ProcessCompass(const FirstTouch& touch);

 private:
  void ShowWeather();

  SVGEntity *m_Compass = nullptr, *m_WeatherNull = nullptr;
  SVGText *m_CurrentWeatherText = nullptr, *m_WeatherTimerText = nullptr;
  bool m_TouchingCompass = false;
  float m_CompassDoubleTapTimer = 0;  // seconds left for the next tap
  int m_CompassTaps = 0;
};
