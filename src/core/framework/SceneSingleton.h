#pragma once
#include "core/framework/debug/Debug.h"
#include "engine/objects/Component.h"

// A component of which the scenes hold one. The first to be made is the instance; a second one lives on unregistered.
template <class T>
class SceneSingleton : public Component {
 public:
  // Null when no scene holds one.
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
