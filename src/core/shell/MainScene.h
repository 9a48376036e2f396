#pragma once
#include "engine/objects/ComponentTypes.h"

// Small parts of the main scene and of places.

// Holds what serves the whole program.
class Engine : public Component {
 public:
  static Engine* Instance() { return s_Instance.Get(); }
  void OnCreate() override;
  SceneObject* GetComponentsObject() const { return m_ComponentsObject.Get(); }

 private:
  static inline Ref<Engine> s_Instance;
  Ref<SceneObject> m_ComponentsObject;
};

// Opens the developer menu by F1, or by a finger in one corner that waits for taps in another. A scene without it has
// no such menu.
class DeveloperMenu : public Component {
 public:
  void OnStep() override;
  void OnGui() override;
};

// Marks the one root that every place has.
class SubSceneRoot : public Component {};

// Keeps its object on the ground, for trying things out.
class DebugFollowTerrainHeight : public Component {
 public:
  void OnStep() override;
};
