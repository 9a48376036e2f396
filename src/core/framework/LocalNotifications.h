#pragma once
#include <string_view>

namespace Kiv {

// The framework's notification interface does nothing; the game's reminders go through GameNotifications.
struct LocalNotifications {
  static void RegisterNotifications() {}
  static void CancelAllLocalNotifications() {}
  static void QueueLocalNotification(double /*triggerTime*/, std::string_view /*message*/, int /*id*/) {}
};

}  // namespace Kiv
