#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "economy/CalendarWindow.h"
#include "economy/ResourceBundle.h"

// The settings of the game by name, and a few small tables: starting items, tools, seasonal messages and the prices of
// villagers. A missing setting is reported as an error and returns 0, "" or
// false.
class SettingsDatabase {
 public:
  // A message that is shown on certain days of the year.
  struct SeasonalPopup {
    std::string m_ID, m_Title, m_Body;
    CalendarWindow m_Dates;
    bool IsWithinDateRange() const { return m_Dates.IsOpenToday(); }
  };

  static SettingsDatabase& Instance();
  void LoadDatabase();

  int GetIntSetting(std::string_view key) const;  // the fraction is dropped
  float GetFloatSetting(std::string_view key) const;
  const std::string& GetStringSetting(std::string_view key) const;
  bool GetBoolSetting(std::string_view key) const;

  std::shared_ptr<const ResourceBundle> GetStartingBundle();
  const std::vector<std::string>& GetToolsList() const { return m_ToolsList; }
  bool IsItemATool(std::string_view itemId) const;
  int GetNewPersonCost(int existingPeople) const;
  const std::vector<SeasonalPopup>& GetSeasonalPopups() const { return m_SeasonalPopups; }

  // For tests and the developer menu.
  void SetSetting(const std::string& key, const std::string& value);

 private:
  struct Setting {
    std::string m_StringValue;
    float m_FloatValue = 0;
  };
  void ParseSettings(const std::string& table);
  void ParseStartingItems();
  void ParseToolsList();
  void ParseSeasonalMessages();
  void ParsePeopleCosts();
  const Setting* Find(std::string_view key) const;

  std::map<int, int> m_PeopleCosts;
  std::vector<SeasonalPopup> m_SeasonalPopups;
  std::map<std::string, Setting, std::less<>> m_Settings;
  std::shared_ptr<ResourceBundle> m_StartingBundle = std::make_shared<ResourceBundle>();
  std::vector<std::string> m_ToolsList;
};
