/*
 * Queues alerts for the HUD and records them in a session history. Ordinary alerts go through
 * Append, which ignores them while the suppression timer runs and moves repeated news to the end
 * of the queue. Priority alerts bypass it and go to the front. An alert without a tap target gets
 * the camp fire if there is one, and RemoveAlert applies the same rule so that its comparison can
 * match.
 */
#include "quests/alerts/GameAlertManager.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "engine/base/Clock.h"
#include "world/CampFire.h"

static Ref<SceneObject> orCampFire(const Ref<SceneObject>& target) {
  const CampFire* fire = CampFire::GetInstance();
  return target || !fire ? target : Ref<SceneObject>(&fire->GetObject());
}

void GameAlertManager::Update() {
  // Time spent loading does not use up the suppression.
  if (const GameWorld* world = GameWorld::GetInstance(); world && world->IsFullyLoaded())
    m_SuppressionTimer = std::max(m_SuppressionTimer - Clock::GetDelta(), 0.f);
}

void GameAlertManager::AddAlert(const std::string& title, const std::string& message,
                                const Ref<SceneObject>& tapTarget) {
  Append({title, message, orCampFire(tapTarget), {}});
}

void GameAlertManager::AddAlert(const std::string& message, const Ref<Building>& building) {
  if (building) Append({building->GetDatabaseID(), message, &building->GetObject(), building});
}

void GameAlertManager::RemoveAlert(const std::string& title, const std::string& message,
                                   const Ref<SceneObject>& tapTarget) {
  // Affects only the queue; the history keeps its entry.
  std::erase(m_HudAlertQueue, Alert{title, message, orCampFire(tapTarget), {}});
}

void GameAlertManager::AddPriorityAlert(const std::string& title, const std::string& message,
                                        const Ref<SceneObject>& tapTarget) {
  m_HudAlertQueue.push_front({title, message, orCampFire(tapTarget), {}});
  m_SessionAlertHistory.push_back(m_HudAlertQueue.front());
}

void GameAlertManager::Append(Alert alert) {
  // A suppressed alert does not reach the history either.
  if (m_SuppressionTimer > 0) return;
  m_SessionAlertHistory.push_back(alert);
  // While a popup is open, perhaps for a whole night, the HUD shows none. The same news is then told only once.
  std::erase(m_HudAlertQueue, alert);
  m_HudAlertQueue.push_back(std::move(alert));
}
