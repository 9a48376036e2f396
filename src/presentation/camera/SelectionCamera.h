#pragma once
#include "presentation/camera/SlaveCamera.h"

// Selected buildings are not drawn apart from the others: such a camera takes its object out of the scene.
class SelectionCamera : public SlaveCamera {
 public:
  static SelectionCamera* GetInstance() { return nullptr; }
  void OnCreate() override { GetObject().Destroy(); }
};
