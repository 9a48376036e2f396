#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/services/ReminderService.h"

struct DBusConnection;

// Sends reminders to the desktop's notification service over D-Bus. That service has no scheduler, so reminders wait in
// this process and a closed game sends none. Without a bus that answers, they are dropped silently.
class DesktopReminders : public ReminderService {
 public:
  static std::string FindSessionBus();  // the address of the user's bus; "" when there is none
  explicit DesktopReminders(std::string busAddress) : m_busAddress(std::move(busAddress)) {}

  void Schedule(const Reminder& reminder) override;
  void CancelAll() override { m_waiting.clear(); }
  void SendDue() override;

 private:
  struct Waiting {
    Reminder reminder;
    double dueDate;  // by the wall clock, which also runs while the computer sleeps
  };
  struct CloseConnection {
    void operator()(DBusConnection* connection) const;
  };

  bool Connect();
  void Send(const Reminder& reminder);
  bool Flush();  // false if the bus did not take all messages within a second

  std::string m_busAddress;
  std::unique_ptr<DBusConnection, CloseConnection> m_connection;  // opened for the first reminder
  std::vector<Waiting> m_waiting;                                 // earliest first
};
