/*
 * The tests check what reminders put on a real D-Bus. The fixture starts a bus of its own, takes
 * the name of the notification service on it and reads the messages that DesktopReminders sends
 * there. Time is set by hand: a test schedules, advances the clock and calls SendDue(), which is
 * what sends the messages. The last test does without the fixture and uses addresses at which no
 * bus answers.
 */
#include <chrono>
#include <cstdio>
#include <dbus/dbus.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

#include "engine/base/Clock.h"
#include "engine/files/Files.h"
#include "engine/services/DesktopReminders.h"

namespace {

using Texts = std::vector<std::string>;

// Acts as the notification service on a private D-Bus, so that nothing is shown on the developer's desktop.
class DesktopNotifications : public testing::Test {
 protected:
  void SetUp() override {
    Clock::SetManual(true);
    // The process number keeps test runs that share a temporary folder from reading each other's
    // address.
    const std::string file = testing::TempDir() + "bus" + std::to_string(getpid());
    // The bus runs until the shell's input is closed.
    m_session = popen(("dbus-run-session -- sh -c 'echo $DBUS_SESSION_BUS_ADDRESS >" + file + "; cat'").c_str(), "w");
    // The shell writes the file at some later moment. The final newline shows that the address is
    // complete, as a read in between could return part of it. The wait ends after about 20
    // seconds.
    for (int tries = 0; tries < 1000 && !m_address.ends_with('\n'); tries++) {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      m_address = files::read(file).value_or("");
    }
    files::remove(file);
    ASSERT_TRUE(m_address.ends_with('\n')) << "dbus-run-session did not start";
    m_address.pop_back();

    // A private connection is not shared with other users of the same address in this process, so
    // the service and the reminders talk over the bus like two programs. It has to be closed
    // before its last reference is given up. Registering comes before the request for a name,
    // which the bus would otherwise refuse.
    m_service = dbus_connection_open_private(m_address.c_str(), nullptr);
    ASSERT_TRUE(m_service && dbus_bus_register(m_service, nullptr));
    ASSERT_EQ(dbus_bus_request_name(m_service, "org.freedesktop.Notifications", 0, nullptr),
              DBUS_REQUEST_NAME_REPLY_PRIMARY_OWNER);
  }
  void TearDown() override {
    // TearDown also runs after SetUp has failed half-way, so either pointer can still be null.
    if (m_service) dbus_connection_close(m_service), dbus_connection_unref(m_service);
    // Closing the pipe ends the shell's cat, and with it the bus; pclose then waits until they
    // have exited.
    if (m_session) pclose(m_session);
  }

  // The text arguments of the next notification: application, icon, summary and body.
  Texts Receive() {
    for (int tries = 0; tries < 200; tries++) {
      DBusMessage* message = dbus_connection_pop_message(m_service);
      if (!message) {
        // The queue is empty, so this waits up to 100 ms for more data. With 200 tries a missing
        // message is given up after about 20 seconds.
        dbus_connection_read_write(m_service, 100);
        continue;
      }
      // The bus sends messages of its own too, such as the signal that a name was acquired. They
      // are taken off the queue and passed over.
      const bool isNotify = dbus_message_is_method_call(message, "org.freedesktop.Notifications", "Notify") &&
                            dbus_message_has_path(message, "/org/freedesktop/Notifications") &&
                            dbus_message_has_signature(message, "susssasa{sv}i");
      const char *application = "", *icon = "", *summary = "", *body = "";
      dbus_uint32_t replaces = 0;
      if (isNotify)
        dbus_message_get_args(message, nullptr, DBUS_TYPE_STRING, &application, DBUS_TYPE_UINT32, &replaces,
                              DBUS_TYPE_STRING, &icon, DBUS_TYPE_STRING, &summary, DBUS_TYPE_STRING, &body,
                              DBUS_TYPE_INVALID);
      // The strings belong to the message, so they are copied before it is released.
      const Texts texts{application, icon, summary, body};
      dbus_message_unref(message);
      if (isNotify) return texts;
    }
    // Four empty texts let a caller use back() even if nothing came; the comparison then fails
    // without a crash.
    return Texts(4);
  }

  std::string m_address;

 private:
  FILE* m_session = nullptr;
  DBusConnection* m_service = nullptr;
};

// Messages arrive in order, so one that was sent too early, twice or after a cancel would arrive instead of the next.
TEST_F(DesktopNotifications, AreSentOnceWhenDueUnlessCancelled) {
  DesktopReminders reminders(m_address);
  reminders.Schedule({1, 600, "Tavrin", "cancelled", ""});
  // D-Bus strings must be valid UTF-8. This reminder is still sent, but with an empty body, as the
  // second expectation shows.
  reminders.Schedule({2, 120, "Tavrin", "not UTF-8: \xff", ""});
  reminders.Schedule({3, 60, "Tavrin", "Die Küche ist fertig", "/game/Icon.png"});
  reminders.SendDue();

  Clock::Advance(60);
  reminders.SendDue();
  EXPECT_EQ(Receive(), (Texts{"Tavrin", "/game/Icon.png", "Tavrin", "Die Küche ist fertig"}));
  Clock::Advance(60);
  reminders.SendDue();
  EXPECT_EQ(Receive(), (Texts{"Tavrin", "", "Tavrin", ""}));

  reminders.CancelAll();
  reminders.Schedule({4, 1000, "Tavrin", "last", ""});
  Clock::Advance(1000);
  reminders.SendDue();
  EXPECT_EQ(Receive().back(), "last");
}

TEST_F(DesktopNotifications, AreOnlyTheLatestAfterTheComputerSlept) {
  DesktopReminders reminders(m_address);
  reminders.Schedule({1, 60, "Tavrin", "first", ""});
  reminders.Schedule({2, 3600, "Tavrin", "last", ""});
  reminders.Schedule({3, 9000, "Tavrin", "in time", ""});
  reminders.Schedule({4, 9000, "Tavrin", "in time, too", ""});
  Clock::Advance(8000);
  reminders.SendDue();
  // After 8000 seconds the first two are overdue, and just the later one is announced. The message
  // received next is "in time", so "first" was not sent afterwards either.
  EXPECT_EQ(Receive().back(), "last");
  Clock::Advance(1000);
  reminders.SendDue();
  // Both are due at the same second, and neither replaces the other.
  EXPECT_EQ(Receive().back(), "in time");
  EXPECT_EQ(Receive().back(), "in time, too");
}

TEST(DesktopReminders, AreDroppedWithoutABusThatAnswers) {
  const std::string silentBus = testing::TempDir() + "silent-bus";
  sockaddr_un address{AF_UNIX, {}};
  // One byte is left over, which stays zero and ends the path.
  silentBus.copy(address.sun_path, sizeof address.sun_path - 1);
  const int listener = socket(AF_UNIX, SOCK_STREAM, 0);
  ASSERT_EQ(bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  // The socket listens, but nobody accepts. A client can connect and then waits for a greeting
  // that never comes, so the reminders have to give up by themselves.
  ASSERT_EQ(listen(listener, 1), 0);

  for (const std::string& bus :
       {std::string(), std::string("nonsense"), std::string("unix:path=/no/such/bus"), "unix:path=" + silentBus}) {
    DesktopReminders reminders(bus);
    // A delay of 0 makes it due at once. The test passes if each round returns without a crash or
    // a hang.
    reminders.Schedule({1, 0, "Tavrin", "lost", ""});
    reminders.SendDue();
  }
  close(listener);
}

}  // namespace
