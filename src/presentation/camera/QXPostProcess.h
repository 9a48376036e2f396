#pragma once
#include <memory>

#include "engine/objects/SceneObject.h"

class Camera;
class Material;

// Composites the world's render target and the cloud shadows to the window. It belongs on a camera that renders after
// all world cameras and sees nothing else.
class QXPostProcess : public Component {
 public:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void Compose(const Camera& camera) const;

  Ref<Camera> m_Camera;
  std::shared_ptr<Material> m_Mat;
  int m_pass = 0;
};
