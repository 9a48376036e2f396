#include "engine/services/DesktopReminders.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <dbus/dbus.h>

#include "engine/base/Clock.h"

namespace {

using MessagePtr = std::unique_ptr<DBusMessage, void (*)(DBusMessage*)>;

// The interface has the same name as the service.
MessagePtr makeCall(const char* service, const char* path, const char* method) {
  return {dbus_message_new_method_call(service, path, service, method), dbus_message_unref};
}

void appendText(DBusMessageIter& arguments, const std::string& text) {
  const char* valid = dbus_validate_utf8(text.c_str(), nullptr) ? text.c_str() : "";  // libdbus aborts on anything else
  dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &valid);
}

void appendEmptyArray(DBusMessageIter& arguments, const char* elementSignature) {
  DBusMessageIter array;
  dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, elementSignature, &array);
  dbus_message_iter_close_container(&arguments, &array);
}

}  // namespace

// Unlike dbus_bus_get, this never launches a bus where none is running.
std::string DesktopReminders::FindSessionBus() {
  if (const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS")) return address;
  const char* runtimeFolder = std::getenv("XDG_RUNTIME_DIR");
  return runtimeFolder ? std::string("unix:path=") + runtimeFolder + "/bus" : "";
}

void DesktopReminders::Schedule(const Reminder& reminder) {
  std::erase_if(m_waiting, [&](const Waiting& waiting) { return waiting.reminder.id == reminder.id; });
  const double dueDate = Clock::GetDate() + double(reminder.delay);
  m_waiting.insert(std::ranges::upper_bound(m_waiting, dueDate, {}, &Waiting::dueDate), {reminder, dueDate});
}

// Reminders that came due while the computer slept would all appear at once, so only the latest of them is sent.
void DesktopReminders::SendDue() {
  constexpr double kOverdue = 10;  // seconds; the game loop calls this several times a second
  const auto findLaterThan = [this](double date) {
    return std::ranges::upper_bound(m_waiting, date, {}, &Waiting::dueDate);
  };
  const auto firstLater = findLaterThan(Clock::GetDate());
  if (firstLater == m_waiting.begin()) return;
  const auto first = std::min(findLaterThan(Clock::GetDate() - kOverdue), firstLater - 1);
  if (Connect()) {
    std::for_each(first, firstLater, [this](const Waiting& due) { Send(due.reminder); });
    if (!Flush()) m_connection.reset();
  }
  m_waiting.erase(m_waiting.begin(), firstLater);
}

void DesktopReminders::CloseConnection::operator()(DBusConnection* connection) const {
  dbus_connection_close(connection);
  dbus_connection_unref(connection);
}

// The connection stays open, because some desktops remove the notifications of a sender that has left the bus.
bool DesktopReminders::Connect() {
  if (m_connection && dbus_connection_read_write(m_connection.get(), 0)) return true;  // false if the bus has gone
  m_connection.reset(dbus_connection_open_private(m_busAddress.c_str(), nullptr));
  if (!m_connection) return false;
  // A bus expects this message first. dbus_bus_register would also wait for the reply, which nothing here needs.
  const MessagePtr hello = makeCall(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, "Hello");
  return hello && dbus_connection_send(m_connection.get(), hello.get(), nullptr);
}

// dbus_connection_flush would wait for ever if the bus hangs.
bool DesktopReminders::Flush() {
  constexpr std::chrono::seconds kPatience(1);
  constexpr int kPollInterval = 100;  // milliseconds
  const auto deadline = std::chrono::steady_clock::now() + kPatience;
  while (dbus_connection_has_messages_to_send(m_connection.get()))
    if (std::chrono::steady_clock::now() > deadline || !dbus_connection_read_write(m_connection.get(), kPollInterval))
      return false;
  return true;
}

// No reply is awaited, so a missing or stalled notification service cannot hold up the game.
void DesktopReminders::Send(const Reminder& reminder) {
  constexpr const char* kService = "org.freedesktop.Notifications";
  constexpr dbus_uint32_t kReplacesNone = 0;
  constexpr dbus_int32_t kDefaultTimeout = -1;
  const MessagePtr call = makeCall(kService, "/org/freedesktop/Notifications", "Notify");
  if (!call) return;

  DBusMessageIter arguments;
  dbus_message_iter_init_append(call.get(), &arguments);
  appendText(arguments, reminder.title);  // the application's name
  dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &kReplacesNone);
  appendText(arguments, reminder.iconFile);
  appendText(arguments, reminder.title);
  appendText(arguments, reminder.text);
  appendEmptyArray(arguments, "s");     // actions
  appendEmptyArray(arguments, "{sv}");  // hints
  dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &kDefaultTimeout);

  dbus_message_set_no_reply(call.get(), true);
  dbus_connection_send(m_connection.get(), call.get(), nullptr);
}
