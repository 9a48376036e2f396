#pragma once
#include "engine/objects/Ref.h"

class SceneObject;

// The update order of components within a step or a late step. Equal values run in creation order.
enum StepTurn : int {
  eTurnApplication = 0,
  eTurnMenus = 10,
  eTurnCamera = 20,
  eTurnRest = 100,
  // In late steps the camera moves first, then the menus position their world overlays, then their sprites are drawn.
  eLateTurnCamera = 0,
  eLateTurnMenus = 10,
  eLateTurnSprites = 20,
  eLateTurnRest = 100
};

// A behaviour on a scene object. Override the hooks that you need; only types that override a step are stepped.
class Component : public Referable {
 public:
  // Called during creation. In a template instance, all objects, components and fields exist by now, but values that
  // the caller sets afterwards do not.
  virtual void OnCreate() {}
  // After the creating call has returned and before the first step, once the object is active. All pending starts run
  // before any step of the next frame.
  virtual void OnStart() {}
  // Once a step of the game, 40 times a second.
  virtual void OnStep() {}
  // After the steps of all objects.
  virtual void OnLateStep() {}
  // Immediate drawing, over everything, last.
  virtual void OnGui() {}
  // The program goes to the background, or comes back. Every orderly exit is announced by a pause.
  virtual void OnPause(bool /*paused*/) {}
  // Called at the end of the frame in which the object or this component was destroyed. Refs to it are already null,
  // but its object, hierarchy and sibling components can still be reached through GetObject.
  virtual void OnDestroy() {}

  virtual int GetStepTurn() const { return eTurnRest; }
  virtual int GetLateStepTurn() const { return eLateTurnRest; }

  SceneObject& GetObject() const { return *m_object; }

  // A component that is off gets no steps and no immediate drawing, but every other hook.
  bool IsEnabled() const { return m_enabled; }
  void SetEnabled(bool enabled) { m_enabled = enabled; }
  // On, and its object and all parents are active.
  bool IsActive() const { return m_enabled && m_isObjectActive && IsAlive(); }

  // Takes effect at the end of the frame; references are absent at once.
  void Destroy();

 private:
  friend class SceneObject;
  friend class Scenes;
  SceneObject* m_object = nullptr;
  bool m_enabled = true;
  bool m_created = false, m_started = false;
  bool m_isObjectActive = true;  // a copy, since reading thousands of objects a frame would miss the CPU's cache
};
