/*
 * Shows the camera's bearing and the weather, and turns touches on the compass into camera turns.
 * Show refreshes the display from the camera and the weather manager, while ProcessCompass keeps
 * the state of a hold or a double tap between calls. Its timer and tap count rely on it running
 * once per frame.
 */
#include "hud/widgets/CompassAndWeather.h"

#include <cmath>

#include "Kiv/Menus/SceneBinder.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/KIVNode.h"
#include "core/framework/config/GameConfig.h"
#include "hud/widgets/FirstTouch.h"
#include "presentation/camera/CameraController.h"
#include "world/WeatherManager.h"

void CompassAndWeather::Bind(const SceneBinder& scene) {
  scene.Bind(m_Compass, "Compass_Null");
  scene.Bind(m_WeatherNull, "WeatherNull");
  scene.Bind(m_CurrentWeatherText, "HUDCurrentWeather");
  scene.Bind(m_WeatherTimerText, "HUDTimeUntilNextEvent");
}

void CompassAndWeather::Show(bool isShown) {
  m_Compass->SetVisible(isShown);
  m_WeatherNull->SetVisible(isShown);
  if (!isShown) return;
  if (const CameraController* camera = CameraController::GetInstance())
    m_Compass->SetRotation(glm::radians(camera->GetViewBearing()));
  ShowWeather();
}

void CompassAndWeather::ShowWeather() {
  constexpr float kSoon = 60;  // seconds
  constexpr Colour kOrange = MathUtils::ColorFromRGB(255, 103, 0);
  const WeatherManager& weather = WeatherManager::Instance();
  if (!weather.GetCurrentWeather()) return;
  m_CurrentWeatherText->SetText(weather.GetCurrentWeather()->m_ID);
  const bool isEvent = weather.IsWeatherEventActive();
  const float seconds = isEvent ? weather.GetTimeLeftOfCurrentWeatherEvent() : weather.GetTimeUntilNextWeatherEvent();
  // Rounding up keeps the display from reaching zero early: 0.2 seconds left still reads as 1. The
  // colour uses the unrounded value, so 59.9 seconds is already orange although it reads as a full
  // minute.
  m_WeatherTimerText->SetNumber(int(std::ceil(seconds)), SVGTextNumberFormat_hHmMsS);
  const Colour untilEvent = seconds >= kSoon ? GameConfig::COLOR_OK : kOrange;
  m_WeatherTimerText->SetFillColour(isEvent ? GameConfig::COLOR_WARNING : untilEvent);
}

void CompassAndWeather::ProcessCompass(const FirstTouch& touch) {
  constexpr float kLongestTap = .25f, kLongestPause = .5f;  // seconds
  constexpr float kTurnSpeed = .5f;
  CameraController* camera = CameraController::GetInstance();
  if (!camera || !m_Compass->IsVisible()) return;

  if (touch.IsAlone()) {
    // A hold has to begin on the compass. A finger that slides off ends it, and sliding back does
    // not resume it.
    m_TouchingCompass = (touch.began || m_TouchingCompass) && touch.IsOn(*m_Compass);
    if (m_TouchingCompass && touch.began) m_CompassDoubleTapTimer = kLongestTap;
  } else {
    // One timer serves two limits. A touch sets it to .25, and if some of that is left when the
    // touch ends, it counts as a tap and the timer becomes .5 for the pause. A second touch within
    // that pause keeps the count, so its own quick release makes two.
    if (m_TouchingCompass && m_CompassDoubleTapTimer > 0) {
      m_CompassDoubleTapTimer = kLongestPause;
      if (++m_CompassTaps >= 2) camera->ResetCameraBearing();
    }
    m_TouchingCompass = false;
  }
  m_CompassDoubleTapTimer -= KIVNode::g_PollRate;
  if (m_CompassDoubleTapTimer < 0) m_CompassTaps = 0;

  if (!m_TouchingCompass) return;
  camera->SetMenusHasTouch();
  camera->RotateTowardsNorth(KIVNode::g_PollRate, kTurnSpeed);
}
