#pragma once
#include <string>

#include "engine/objects/Ref.h"

class Building;
class SceneObject;

// News for the player: each waits in the HUD's queue and points at the place where it happened.
class GameAlertManager {
 public:
  static GameAlertManager& Instance();
  void Process();

  void AddAlert(const std::string& title, const std::string& message, const Ref<SceneObject>& tapTarget);
  void AddAlert(const std::string& message, const Ref<Building>& building);  // titled by the building
  // To the front of the queue; without a target it points at the camp fire.
  void AddPriorityAlert(const std::string& title, const std::string& message, const Ref<SceneObject>& tapTarget = {});
};
