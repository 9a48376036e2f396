#pragma once
#include <memory>

#include "engine/objects/ComponentTypes.h"

class Camera;
class Material;

// Puts the finished world on the screen: its picture in full size, with the shadows of clouds over it. Stands on a
// camera that draws after all others of the world and sees nothing else.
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
