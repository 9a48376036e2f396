#pragma once
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/shell/GameTable.h"
#include "world/WeatherManager.h"

// Every kind of weather, and which of them can come now.
class WeatherDatabase : public GameTable<WeatherDatabase> {
 public:
  static constexpr const char* kName = "Weather.Weather";
  using Weathers = std::vector<WeatherPtr>;

  WeatherPtr GetWeather(std::string_view id) const;  // null when there is none
  // Those of the season that the player's level allows, in the order of the table. An unknown season allows all.
  Weathers GetIdleWeather(WeatherManager::Season season, const WeatherEvent* ignore) const;
  Weathers GetSpecialEventWeather(WeatherManager::Season season) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::unordered_map<std::string, WeatherPtr> m_WeatherEventsByID;
  Weathers m_IdleEvents, m_SpecialEvents;
};
