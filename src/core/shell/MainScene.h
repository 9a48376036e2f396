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

// Marks the one root that every place has.
class SubSceneRoot : public Component {};

// Keeps its object on the ground, for trying things out.
class DebugFollowTerrainHeight : public Component {
 public:
  void OnStep() override;
};
