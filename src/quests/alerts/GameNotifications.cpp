#include "quests/alerts/GameNotifications.h"

#include <filesystem>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "engine/base/Clock.h"
#include "engine/files/Json.h"
#include "engine/files/Resources.h"
#include "engine/services/OutsideServices.h"

// Another process reads the file, so the path must be absolute.
static std::string iconFile() {
  std::error_code ignored;
  return std::filesystem::absolute(Resources::GetFolder() + "/Icon.png", ignored);
}

void GameNotifications::QueueLocalNotification(Category category, double triggerTime, const std::string& message,
                                               const std::string& /*id*/) {
  if (!IsCategoryEnabled(category)) return;
  if (m_Title.empty()) m_Title = phrase("Title");
  const double delay = triggerTime - (Clock::GetDate() + Clock::GetLocalOffset());
  if (delay <= 0) return;
  OutsideServices::Get().reminders->Schedule({++m_LastReminderID, int64_t(delay), m_Title, message, iconFile()});
}

void GameNotifications::CancelAllLocalNotifications() { OutsideServices::Get().reminders->CancelAll(); }

void GameNotifications::Serialize(Json& saveData) const {
  Json categories = Json::Array();
  for (bool enabled : m_CategoryEnabledFlags) categories.Add(enabled);
  saveData.Set("LNCat", std::move(categories));
}

void GameNotifications::DeSerialize(const Json& saveData) {
  const Json& categories = saveData["LNCat"];
  if (!categories.IsArray()) return;
  for (size_t i = 0; bool& enabled : m_CategoryEnabledFlags) enabled = categories[i++].AsBool(enabled);
}
