/*
 * Checks who is called, and in which order, when an event is triggered. Listeners write a letter
 * to a shared log, so a single text comparison covers both the selection and the order. The later
 * tests deal with the harder cases: one callback named through different classes, and
 * registrations that change while an event is being delivered.
 */
#include <functional>
#include <gtest/gtest.h>
#include <memory>

#include "core/framework/events/EventManager.h"

namespace {

std::string s_calls;

struct Listener : Referable {
  explicit Listener(char name) : m_name(name) {}
  void On(const EventData& data) {
    s_calls += m_name + eventText(data);
    // Runs inside the delivery of the event, which lets a test change registrations halfway
    // through.
    if (m_then) m_then();
  }
  // Logs the small letter, which tells this callback apart from On of the same listener.
  void OnOther() { s_calls += char(m_name - 'A' + 'a'); }
  char m_name;
  std::function<void()> m_then;
};

std::string trigger(std::string_view id, const EventData& data = {}) {
  // Clears the log first, so code that runs within an event has to call TriggerEvent directly.
  s_calls.clear();
  EventManager::Instance().TriggerEvent(id, data);
  return s_calls;
}

TEST(EventManager, CallsEachRegisteredOperationOnceInOrder) {
  auto& events = EventManager::Instance();
  Listener a('A'), b('B');
  events.RegisterForEvent({&a, &Listener::On}, "bsel");
  events.RegisterForEvent({&b, &Listener::On}, "bsel");
  events.RegisterForEvent({&a, &Listener::On}, "bsel");  // again
  events.RegisterForEvent({&a, &Listener::OnOther}, "bsel");
  events.RegisterForEvent({&b, &Listener::OnOther}, "other");
  // The repeated registration is ignored and A keeps its first place. A second operation of the
  // same object counts separately.
  EXPECT_EQ(trigger("bsel", "Hut"), "AHutBHuta");
  EXPECT_EQ(trigger("other"), "b");
  EXPECT_EQ(trigger("BSEL") + trigger("unknown"), "");

  events.DeRegisterForEvent({&a, &Listener::On}, "bsel");
  events.DeRegisterForEvent({&b, &Listener::On}, "unknown");
  EXPECT_EQ(trigger("bsel"), "Ba");
}

TEST(EventManager, TreatsACallbackAsTheSameThroughBaseAndDerivedClass) {
  struct Base : Referable {
    void OnPlain() { s_calls += "plain "; }
    virtual void OnVirtual() { s_calls += "base "; }
  };
  // As a second base, this part lies at a different address within the object. Reading its text
  // works only if the call adjusts the object pointer.
  struct Extra {
    virtual ~Extra() = default;
    virtual void OnExtra() { s_calls += m_word; }
    std::string m_word = "extra ";
  };
  struct Derived : Base, Extra {
    void OnVirtual() override { s_calls += "derived "; }
  } derived;
  Base* base = &derived;

  auto& events = EventManager::Instance();
  events.RegisterForEvent({&derived, &Derived::OnPlain}, "id");
  events.RegisterForEvent({&derived, &Derived::OnVirtual}, "id");
  events.RegisterForEvent({&derived, &Derived::OnExtra}, "id");
  events.RegisterForEvent({base, &Base::OnPlain}, "id");  // again
  EXPECT_EQ(trigger("id"), "plain derived extra ");
  events.DeRegisterForEvent({base, &Base::OnPlain}, "id");
  // Removes the registration made through the derived class, since both name the same virtual
  // function.
  events.DeRegisterForEvent({base, &Base::OnVirtual}, "id");
  EXPECT_EQ(trigger("id"), "extra ");
}

// Events often destroy buildings, menus and villager states that listen to the same event.
TEST(EventManager, RegistrationsMayChangeDuringATrigger) {
  auto& events = EventManager::Instance();
  Listener a('A'), b('B'), d('D');
  auto c = std::make_unique<Listener>('C');
  for (Listener* listener : {&a, &b, c.get()}) events.RegisterForEvent({listener, &Listener::On}, "id");
  events.RegisterForEvent({&a, &Listener::OnOther}, "nested");

  a.m_then = [&] {
    c.reset();  // destroyed without deregistering
    events.DeRegisterForEvent({&b, &Listener::On}, "id");
    events.RegisterForEvent({&d, &Listener::On}, "id");
    events.TriggerEvent("nested");
  };
  // The change takes effect at once for those leaving: B and C are skipped. D joined during the
  // delivery and has to wait for the next one, while the nested event runs immediately.
  EXPECT_EQ(trigger("id"), "Aa");
  a.m_then = nullptr;
  EXPECT_EQ(trigger("id"), "AD");
  // Registering again puts B at the end and not back in its old place.
  events.RegisterForEvent({&b, &Listener::On}, "id");
  EXPECT_EQ(trigger("id"), "ADB");
}

}  // namespace
