#pragma once
#include "engine/objects/ComponentTypes.h"

class Camera;

// The eye over the island and everything that moves it.
class CameraController : public Component {
 public:
  static CameraController* GetInstance() { return nullptr; }
  Camera* GetCamera() const { return nullptr; }
  bool GetCreditsOverride() const { return false; }  // during the flight of the credits
};
