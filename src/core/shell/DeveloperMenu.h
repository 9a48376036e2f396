#pragma once
#include "core/framework/config/GameConfig.h"
#include "engine/objects/SceneObject.h"

// Runs the developer menu in a scene, if the game was started with --developer. Players must not get into it by
// accident, because its commands can replace the village.
class DeveloperMenu : public Component {
 public:
  static inline bool s_IsAllowed = GameConfig::DEBUG_MENU_ALLOWED;

  void OnStep() override;
  void OnGui() override;
};
