#pragma once
#include "presentation/camera/SlaveCamera.h"

// Selected buildings need no separate pass, so this camera removes its object from the scene.
class SelectionCamera : public SlaveCamera {
 public:
  static SelectionCamera* GetInstance() { return nullptr; }
  void OnCreate() override { GetObject().Destroy(); }
};
