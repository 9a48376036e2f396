#pragma once
#include "engine/objects/SceneObject.h"

class Camera;
class CameraController;

// Copies the world camera's pose and projection, so that their images align exactly.
class SlaveCamera : public Component {
 public:
  static void Describe(ComponentFields<SlaveCamera>& fields);
  void OnCreate() override;
  void OnStep() override;

  bool m_UseControllersRT = false;  // draws into the world's render target

 protected:
  Ref<Camera> m_Camera;

 private:
  Ref<CameraController> m_Registered;
};
