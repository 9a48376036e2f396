#pragma once
#include <array>
#include <string>

class Json;

// Reminders that the platform shows while the game is in the background, in categories that the player can switch off.
// The game queues them when it pauses and cancels them when it resumes.
class GameNotifications {
 public:
  enum Category { eReminder = 0, eBuild = 1, eUpgrade = 2, eHarvest = 3, eCraft = 4, eCount = 5 };  // saved by position

  // `triggerTime` is the device's local time in seconds since 1970. Times that have passed are skipped.
  void QueueLocalNotification(Category category, double triggerTime, const std::string& message, const std::string& id);
  void CancelAllLocalNotifications();
  void RegisterNotifications() {}  // no platform needs to be asked for permission

  bool IsCategoryEnabled(Category category) const { return m_CategoryEnabledFlags[category]; }
  void SetCategoryEnabled(Category category, bool enabled) { m_CategoryEnabledFlags[category] = enabled; }

  void Serialize(Json& saveData) const;
  void DeSerialize(const Json& saveData);

 private:
  std::array<bool, eCount> m_CategoryEnabledFlags{true, true, true, true, true};
  std::string m_Title;  // the game's name, looked up once
  int m_LastReminderID = 0;
};
