#include "core/framework/events/EventData.h"

const std::string& eventText(const EventData& data) {
  static const std::string s_none;
  const auto* text = std::get_if<std::string>(&data);
  return text ? *text : s_none;
}

float eventNumber(const EventData& data) {
  const auto* number = std::get_if<float>(&data);
  return number ? *number : 0;
}
