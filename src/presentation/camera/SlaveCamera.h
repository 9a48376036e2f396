#pragma once
#include "engine/objects/ComponentTypes.h"

class Camera;
class CameraController;

// Looks where the world camera looks, so that both pictures lie over each other to the pixel.
class SlaveCamera : public Component {
 public:
  static void Describe(ComponentFields<SlaveCamera>& fields);
  void OnCreate() override;
  void OnStep() override;

  bool m_UseControllersRT = false;  // draws into the world's picture

 protected:
  Ref<Camera> m_Camera;

 private:
  Ref<CameraController> m_Registered;
};
