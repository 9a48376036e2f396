#pragma once
#include "engine/objects/Ref.h"

class SceneObject;
struct SourceLine;
template <class T>
class ComponentFields;  // see ComponentTypes.h

// The update order of components within a step or a late step. Equal values run in creation order.
enum StepOrder : int {
  eOrderApplication = 0,
  eOrderMenus = 10,
  eOrderCamera = 20,
  eOrderRest = 100,
  // In late steps the camera moves first, then the menus position their world overlays, then their sprites are drawn.
  eLateOrderCamera = 0,
  eLateOrderMenus = 10,
  eLateOrderSprites = 20,
  eLateOrderRest = 100
};

// A behaviour on a scene object. Override the hooks that you need; only types that override a step are stepped.
class Component : public Referable {
 public:
  // Called during creation. In a template instance, all objects, components and fields exist by now, but values that
  // the caller sets afterwards do not.
  virtual void OnCreate() {}
  // Called once, after the creating call has returned and before the component's first step. If its object is inactive,
  // it is called when the object becomes active.
  virtual void OnStart() {}
  // Called in every step of the game, 40 times a second.
  virtual void OnStep() {}
  // Called after the OnStep of all components.
  virtual void OnLateStep() {}
  // Called after the frame was rendered, to draw over it with ImmediateGui.
  virtual void OnGui() {}
  // Called when the program goes to the background and when it comes back. It is also paused before an orderly exit.
  virtual void OnPause(bool /*paused*/) {}
  // Called at the end of the frame in which the object or this component was destroyed. Refs to it are already null,
  // but its object, hierarchy and sibling components can still be reached through GetObject.
  virtual void OnDestroy() {}

  virtual int GetStepOrder() const { return eOrderRest; }
  virtual int GetLateStepOrder() const { return eLateOrderRest; }

  SceneObject& GetObject() const { return *m_object; }

  // A disabled component gets no OnStep, OnLateStep and OnGui, but all other calls.
  bool IsEnabled() const { return m_enabled; }
  void SetEnabled(bool enabled) { m_enabled = enabled; }
  // True if the component is enabled and its object and all parents are active.
  bool IsActive() const { return m_enabled && m_isObjectActive && IsAlive(); }

  // Refs become null at once. OnDestroy is called and the memory is freed at the end of the frame.
  void Destroy();

 private:
  friend class SceneObject;
  friend class Scenes;
  SceneObject* m_object = nullptr;
  bool m_enabled = true;
  bool m_created = false, m_started = false;
  bool m_isObjectActive = true;  // a copy of the object's state, which avoids a cache miss per component and frame
};
