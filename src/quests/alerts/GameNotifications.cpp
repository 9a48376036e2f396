#include "quests/alerts/GameNotifications.h"

#include <algorithm>

#include "engine/files/Json.h"

// STAND-IN: neutral answers until this class is built.
void GameNotifications::QueueLocalNotification(Category, double, const std::string&, const std::string&) {}
void GameNotifications::CancelAllLocalNotifications() {}
void GameNotifications::Serialize(Json& saveData) const {
  Json categories = Json::Array();
  for (bool enabled : m_enabled) categories.Add(enabled);
  saveData.Set("LNCat", std::move(categories));
}
void GameNotifications::DeSerialize(const Json& saveData) {
  const Json& categories = saveData["LNCat"];
  for (size_t i = 0; i < std::min(categories.Size(), m_enabled.size()); i++) m_enabled[i] = categories[i].AsBool(true);
}
