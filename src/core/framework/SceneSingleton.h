#pragma once
#include "core/framework/debug/Debug.h"
#include "engine/objects/Component.h"

// Base of a component that should exist only once. The first one created is the instance; a second one works, but is
// not registered.
template <class T>
class SceneSingleton : public Component {
 public:
  // Null when none was created.
  static T* Instance() {
    Component* instance = s_instance.Get();
    Kiv::Debug::Assert(instance, "SceneSingleton: the component should have been added to the scene");
    return static_cast<T*>(instance);
  }

 protected:
  SceneSingleton() {
    Kiv::Debug::Assert(!s_instance, "Already instantiated singleton");
    if (!s_instance) s_instance = this;
  }

 private:
  static inline Ref<Component> s_instance;
};
