#pragma once
#include <array>
#include <string>

class Json;

// Reminders that the device shows while the game is closed, in categories that the player can switch off.
class GameNotifications {
 public:
  enum Category { eReminder = 0, eBuild = 1, eUpgrade = 2, eHarvest = 3, eCraft = 4 };
  static constexpr int kCategories = 5;

  // `triggerTime`: the device's local time in seconds since 1970.
  void QueueLocalNotification(Category category, double triggerTime, const std::string& message, const std::string& id);
  void CancelAllLocalNotifications();
  void RegisterNotifications() {}

  bool IsEnabled(Category category) const { return m_enabled[size_t(category)]; }
  void SetEnabled(Category category, bool enabled) { m_enabled[size_t(category)] = enabled; }

  void Serialize(Json& saveData) const;
  void DeSerialize(const Json& saveData);

 private:
  std::array<bool, kCategories> m_enabled{true, true, true, true, true};
};
