#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

class ObjectTemplate;

// All scene objects of the program and the order in which they live: creation, start, step, late step, immediate
// drawing, destruction at the end of the frame.
class Scenes {
 public:
  // ---- creation ----
  static SceneObject& CreateObject(std::string name, SceneObject* parent = nullptr);

  // A copy of a template: at the origin, at a position, or below a parent at that parent's position. Null when there is
  // no such template. The template's own scale is kept. OnCreate runs inside these calls, OnStart after them. What is
  // made below a destroyed parent goes with it.
  static SceneObject* Instantiate(const std::string& path, SceneObject* parent = nullptr);
  static SceneObject* Instantiate(const std::string& path, Vector3 position, const Quaternion& rotation);
  static SceneObject& Instantiate(const ObjectTemplate& source, SceneObject* parent = nullptr);

  // ---- finding ----
  // By path; a leading "/" asks for a root object. Inactive objects are found, too.
  static SceneObject* Find(std::string_view path);
  template <class T>
  static std::vector<T*> FindAll() {
    std::vector<T*> all;
    for (SceneObject* root : GetRoots())
      if (root->IsAlive()) root->CollectInTree(all);
    return all;
  }
  // Like children, roots that were destroyed in this frame are still listed.
  static const std::vector<SceneObject*>& GetRoots();
  static size_t GetObjectCount();

  // ---- loading ----
  // Loads "Scenes/NAME" beside what is there, spread over several frames. Nothing of it lives or can be found until all
  // of it is there. The handle's root, the first one of the scene, is absent until then and for a scene that does not
  // exist.
  struct Loading {
    bool done = false, failed = false;
    float progress = 0;
    Ref<SceneObject> root;
  };
  static std::shared_ptr<const Loading> LoadAdditive(const std::string& name);
  static bool LoadNow(const std::string& name);  // the same at once; false when there is no such scene

  // ---- the frame ----
  // Starts, steps, late steps; then Gui() after drawing, then EndFrame() removes what was destroyed. When several steps
  // precede one rendered frame, each has an EndFrame of its own. None of these may be called by a component.
  static void Step();
  static void Gui();
  static void EndFrame();
  static void Pause(bool paused);
  // Destroys and removes everything, for the orderly end of the program and for tests.
  static void Clear();

 private:
  friend class SceneObject;
  friend class Component;
  friend class ObjectTemplate;
  friend class SceneArrival;
  static void Hide(SceneObject& object);  // makes it a root that is in no list
  static void Hang(SceneObject& object, SceneObject* parent);
  static void Created(Component& component, ComponentHooks hooks);
  static void Starting(Component& component);
  static void Destroyed(SceneObject& object);
  static void Destroyed(Component& component);
  static void RunStarts();
};
