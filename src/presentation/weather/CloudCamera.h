#pragma once
#include <memory>

#include "presentation/camera/SlaveCamera.h"

class RenderTarget;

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
