#pragma once
#include <optional>

#include "Kiv/SVG/scene/SVGEntity.h"
#include "quests/alerts/GameAlertManager.h"

class NotificationWidget;
class SceneBinder;
class SVGSubAnimationPlayer;
class SVGText;
struct FirstTouch;

// The banner that slides in beside the bell with the game's alerts, one after the other. A tap on it moves the camera
// to where the event happened.
class AlertBanner {
 public:
  void Bind(const SceneBinder& scene, SVGSubAnimationPlayer& player);
  void Reset();  // ends a slide at once
  // New alerts appear only `onCorrectMenu`; on other pages, the current one expires four times as fast. The banner
  // waits while the bell is open.
  void UpdateAlerts(bool onCorrectMenu, const FirstTouch& touch, const NotificationWidget& bell);
  bool IsTouched(const FirstTouch& touch) const;            // false while it shows no alert
  std::optional<SVGEntity::Bounds> GetCoveredArea() const;  // nothing while it shows no alert
  // Closes the alert that is shown, and drops those that were worded in the old language.
  void OnLanguageChanged();

  void Preview(bool inCorner);  // for developers: slides in for five seconds with its current texts

 private:
  struct Slide {
    const char *in, *out;  // sequences
  };
  static constexpr Slide kBesideBell{"NotificationAlert_In", "NotificationAlert_Out"};
  static constexpr Slide kIntoCorner{"NotificationAlert_In_Right", "NotificationAlert_Out_Right"};

  void ShowAlert(GameAlertManager::Alert alert);
  void GoToAlert();
  void CloseAlert();

  SVGSubAnimationPlayer* m_Player = nullptr;
  SVGText *m_AlertTitle = nullptr, *m_AlertBody = nullptr;
  SVGEntity* m_HUD_notificationBG = nullptr;
  std::optional<GameAlertManager::Alert> m_CurrentAlert;  // none while the banner is hidden
  Slide m_Slide = kBesideBell;                            // chosen when an alert appears, and kept until it has left
  float m_AlertTimer = 0;                                 // seconds
};
