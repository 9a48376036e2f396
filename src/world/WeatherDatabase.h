#pragma once
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/shell/GameTable.h"
#include "world/Season.h"
#include "world/WeatherEvent.h"

// The table of weathers.
class WeatherDatabase : public GameTable<WeatherDatabase> {
 public:
  static constexpr const char* kName = "Weather.Weather";
  using Weathers = std::vector<WeatherPtr>;

  WeatherPtr GetWeather(std::string_view id) const;  // null for an unknown id
  // The weathers that the season and the player's level allow, in table order. eUnknown allows all seasons.
  Weathers GetIdleWeather(Season season, const WeatherEvent* ignore) const;
  Weathers GetSpecialEventWeather(Season season) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::unordered_map<std::string, WeatherPtr> m_WeatherEventsByID;
  Weathers m_IdleEvents, m_SpecialEvents;
};
