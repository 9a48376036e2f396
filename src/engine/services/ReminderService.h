#pragma once
#include <cstdint>
#include <string>

// Notifications that the platform shows while the game is in the background. This base class shows none.
class ReminderService {
 public:
  struct Reminder {
    int id = 0;         // replaces a waiting reminder with the same id
    int64_t delay = 0;  // seconds from now
    std::string title, text;
    std::string iconFile;
  };

  virtual ~ReminderService() = default;
  virtual void Schedule(const Reminder& /*reminder*/) {}
  virtual void CancelAll() {}  // cancels all reminders that have not been shown yet
  // The game loop calls this a few times a second while the game is paused, for platforms without a scheduler.
  virtual void SendDue() {}
};
