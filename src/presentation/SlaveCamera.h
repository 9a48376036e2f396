#pragma once
#include <memory>

#include "engine/objects/ComponentTypes.h"

class Camera;
class CameraController;
class RenderTarget;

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

// Draws the shadows of clouds, which are laid over the world at the end. They are soft: a small picture is enough.
class CloudCamera : public SlaveCamera {
 public:
  static CloudCamera* GetInstance();  // null where there is none
  void OnCreate() override;
  void OnStep() override;

  // White where the sun shines.
  const std::shared_ptr<RenderTarget>& GetRenderTarget() const { return m_RT; }

 private:
  void KeepRenderTarget();
  std::shared_ptr<RenderTarget> m_RT;
};

// Selected buildings are not drawn apart from the others: such a camera takes its object out of the scene.
class SelectionCamera : public SlaveCamera {
 public:
  static SelectionCamera* GetInstance() { return nullptr; }
  void OnCreate() override { GetObject().Destroy(); }
};
