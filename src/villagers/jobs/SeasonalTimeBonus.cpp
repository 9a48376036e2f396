#include "villagers/jobs/SeasonalTimeBonus.h"

#include <string>

#include "engine/base/Seasons.h"
#include "world/WeatherManager.h"

SeasonalTimeBonus::SeasonalTimeBonus(const CSVDatabase::CSVRow& row) {
  for (size_t season = 0; season < m_Bonus.size(); season++)
    m_Bonus[season] = row.GetNumber(std::string(kSeasonNames[season]) + "TimeBonusPercent") / 100;
}

float SeasonalTimeBonus::Shorten(float seconds) const {
  const WeatherManager& weather = WeatherManager::Instance();
  const size_t season = size_t(weather.GetCurrentSeason());
  const bool hasBonus = weather.GetNumSeasonChanges() >= 1 && season < m_Bonus.size();
  return hasBonus ? seconds - m_Bonus[season] * seconds : seconds;
}
