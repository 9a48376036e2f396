#pragma once
#include <string>
#include <variant>

#include "engine/objects/Component.h"

// The data of an event: nothing, a component, a string or a number.
using EventData = std::variant<std::monostate, Ref<Component>, std::string, float>;

// The component that an event carries, or null if it was destroyed or has another type.
template <class T>
T* eventObject(const EventData& data) {
  const auto* object = std::get_if<Ref<Component>>(&data);
  return object ? dynamic_cast<T*>(object->Get()) : nullptr;
}
// The string or number that an event carries; "" or 0 if its data is of another kind.
const std::string& eventText(const EventData& data);
float eventNumber(const EventData& data);
