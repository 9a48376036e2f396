#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

class ObjectTemplate;

// Owns all scene objects and calls the methods of their components in each frame: starts, steps, late steps, GUI
// drawing and destruction.
class Scenes {
 public:
  // ---- creation ----
  static SceneObject& CreateObject(std::string name, SceneObject* parent = nullptr);

  // Instantiates a template at its parent's position, at the origin if it has no parent, or at a given position.
  // Returns null for an unknown template. The template's scale is kept, but not its position and rotation. OnCreate is
  // called before these functions return, and OnStart later. An object that is created below a destroyed parent is
  // destroyed with it.
  static SceneObject* Instantiate(const std::string& path, SceneObject* parent = nullptr);
  static SceneObject* Instantiate(const std::string& path, Vector3 position, const Quaternion& rotation);
  static SceneObject& Instantiate(const ObjectTemplate& source, SceneObject* parent = nullptr);

  // ---- finding ----
  // Finds an object by its path, such as "Store/Visit", which may begin at any object. With a leading "/" it begins at
  // a root. Inactive objects are included.
  static SceneObject* Find(std::string_view path);
  template <class T>
  static std::vector<T*> FindAll() {
    std::vector<T*> all;
    for (SceneObject* root : GetRoots())
      if (root->IsAlive()) root->CollectInTree(all);
    return all;
  }
  // Includes roots that were destroyed in this frame.
  static const std::vector<SceneObject*>& GetRoots();
  static size_t GetObjectCount();

  // ---- loading ----
  // Loads "Scenes/NAME" in addition to the existing objects, spread over several frames. Its objects are inactive and
  // cannot be found until all of them exist. `root` is the scene's first root object. It is null until loading is done,
  // and if the scene cannot be loaded.
  struct Loading {
    bool done = false, failed = false;
    float progress = 0;
    Ref<SceneObject> root;
  };
  static std::shared_ptr<const Loading> LoadAdditive(const std::string& name);
  static bool LoadNow(const std::string& name);  // loads it at once; false if the scene is missing or damaged

  // ---- the frame ----
  // The game loop calls Step, renders the frame, and calls Gui and then EndFrame, which removes destroyed objects. If
  // several steps precede a rendered frame, each is followed by Gui and EndFrame. Components must not call these.
  static void Step();
  static void Gui();
  static void EndFrame();
  static void Pause(bool paused);
  // Destroys all objects at once, when the program ends and between tests.
  static void Clear();

 private:
  friend class SceneObject;
  friend class Component;
  friend class ObjectTemplate;
  friend class SceneLoader;
  static void Hide(SceneObject& object);  // removes a root object from the list of roots
  static void ChangeParent(SceneObject& object, SceneObject* parent);
  static void Created(Component& component, ComponentHooks hooks);
  static void Starting(Component& component);
  static void Destroyed(SceneObject& object);
  static void Destroyed(Component& component);
  static void RunStarts();
};
