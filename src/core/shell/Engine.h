#pragma once
#include "engine/objects/SceneObject.h"

// The root of the main scene. Its child object holds the components that serve the whole program.
class Engine : public Component {
 public:
  static Engine* Instance() { return s_Instance.Get(); }
  void OnCreate() override;

 private:
  static inline Ref<Engine> s_Instance;
  Ref<SceneObject> m_ComponentsObject;
};
