#include "engine/services/DesktopReminders.h"

#include <algorithm>
#include <cstdlib>
#include <dbus/dbus.h>

#include "engine/base/Clock.h"

namespace {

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

void DesktopReminders::SendDue() {
  const auto firstLater = std::ranges::upper_bound(m_waiting, Clock::GetDate(), {}, &Waiting::dueDate);
  if (firstLater == m_waiting.begin()) return;
  if (Connect()) std::for_each(m_waiting.begin(), firstLater, [this](const Waiting& due) { Send(due.reminder); });
  m_waiting.erase(m_waiting.begin(), firstLater);
}

void DesktopReminders::CloseConnection::operator()(DBusConnection* connection) const {
  dbus_connection_close(connection);
  dbus_connection_unref(connection);
}

// The connection stays open, because some desktops remove the notifications of a sender that has left the bus.
bool DesktopReminders::Connect() {
  if (m_connection && dbus_connection_get_is_connected(m_connection.get())) return true;
  m_connection.reset(dbus_connection_open_private(m_busAddress.c_str(), nullptr));
  if (m_connection && !dbus_bus_register(m_connection.get(), nullptr)) m_connection.reset();
  return m_connection != nullptr;
}

// No reply is awaited, so a missing or stalled notification service cannot hold up the game.
void DesktopReminders::Send(const Reminder& reminder) {
  constexpr const char* kService = "org.freedesktop.Notifications";
  constexpr dbus_uint32_t kReplacesNone = 0;
  constexpr dbus_int32_t kDefaultTimeout = -1;
  const std::unique_ptr<DBusMessage, void (*)(DBusMessage*)> call(
      dbus_message_new_method_call(kService, "/org/freedesktop/Notifications", kService, "Notify"), dbus_message_unref);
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
  dbus_connection_flush(m_connection.get());
}
