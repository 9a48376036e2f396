#pragma once
#include <deque>
#include <string>
#include <vector>

#include "core/framework/Singleton.h"
#include "engine/objects/Ref.h"

class Building;
class SceneObject;

// Short notices for the player, which the HUD shows one at a time. Ordinary alerts are dropped during the first seconds
// of play, when everything that finished while the game was closed would report at once.
class GameAlertManager : public Singleton<GameAlertManager> {
 public:
  struct Alert {
    std::string m_Title, m_Message;  // phrase tags or finished text
    Ref<SceneObject> m_TargetPos;    // where the camera goes when the alert is tapped
    Ref<Building> m_Building;        // selected when the alert is tapped

    bool operator==(const Alert&) const = default;
  };

  void Update();  // once a frame

  // An alert without a tap target points at the camp fire, if there is one.
  void AddAlert(const std::string& title, const std::string& message, const Ref<SceneObject>& tapTarget);
  void AddAlert(const std::string& message, const Ref<Building>& building);  // its title is the building's name
  // Takes back an alert that the HUD has not shown yet. The arguments are those with which it was added.
  void RemoveAlert(const std::string& title, const std::string& message, const Ref<SceneObject>& tapTarget);
  // Goes to the front of the queue and is never dropped.
  void AddPriorityAlert(const std::string& title, const std::string& message, const Ref<SceneObject>& tapTarget = {});

  std::deque<Alert>& GetHUDAlertQueue() { return m_HudAlertQueue; }  // the HUD takes alerts from its front
  const std::vector<Alert>& GetAllSessionAlerts() const { return m_SessionAlertHistory; }

 private:
  friend Singleton;
  GameAlertManager() = default;
  void Append(Alert alert);

  std::deque<Alert> m_HudAlertQueue;
  std::vector<Alert> m_SessionAlertHistory;
  float m_SuppressionTimer = 10;  // seconds of play in a loaded world
};
