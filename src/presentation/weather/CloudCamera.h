#pragma once
#include <memory>

#include "presentation/camera/SlaveCamera.h"

class RenderTarget;

// Renders the cloud shadows that post-processing multiplies over the world. They are soft, so the target is small.
class CloudCamera : public SlaveCamera {
 public:
  static CloudCamera* GetInstance();  // null where there is none
  void OnCreate() override;
  void OnStep() override;

  // White where the sun shines.
  const std::shared_ptr<RenderTarget>& GetRenderTarget() const { return m_RT; }

 private:
  void UpdateRenderTarget();
  std::shared_ptr<RenderTarget> m_RT;
};
