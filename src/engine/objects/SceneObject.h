#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/objects/Component.h"

// Which hooks a component type overrides, so that the others cost nothing in a frame.
struct ComponentHooks {
  bool step = false, lateStep = false, gui = false, pause = false;

  template <class T>
  static constexpr ComponentHooks Of() {
    using Base = void (Component::*)();
    return {!std::is_same_v<decltype(&T::OnStep), Base>, !std::is_same_v<decltype(&T::OnLateStep), Base>,
            !std::is_same_v<decltype(&T::OnGui), Base>,
            !std::is_same_v<decltype(&T::OnPause), void (Component::*)(bool)>};
  }
};

// An object in the scene, with a name, a transform, a parent, ordered children and components.
//
// Scenes creates and owns all objects. Destroying an object also destroys its children, but their memory is freed only
// when the frame ends. Until then, a destroyed child stays in GetChildren, so that a loop may destroy the children that
// it visits. All lookups skip it.
class SceneObject final : public Referable {
 public:
  const std::string& GetName() const { return m_name; }
  void SetName(std::string name) { m_name = std::move(name); }
  const std::string& GetTag() const { return m_tag; }
  void SetTag(std::string tag) { m_tag = std::move(tag); }
  // The render layer, 0 to 31. A camera draws the layers in its mask.
  int GetLayer() const { return m_layer; }
  void SetLayer(int layer, bool withChildren = false);
  std::string GetPath() const;  // "/Root/Child", for log lines

  // An inactive object and its descendants are not stepped, drawn or hit by rays.
  void SetActive(bool active);
  bool IsActiveSelf() const { return m_active; }
  bool IsActive() const { return m_activeInTree; }
  // Makes it a root object, so that it survives when the rest of its scene is destroyed.
  void KeepAcrossScenes() { SetParent(nullptr); }

  void Destroy();

  // ---- hierarchy ----
  SceneObject* GetParent() const { return m_parent; }
  // Appends this to the parent's children; null makes it a root. It keeps either its world or its local transform.
  void SetParent(SceneObject* parent, bool keepWorldTransform = true);
  size_t GetChildCount() const { return m_children.size(); }
  SceneObject& GetChild(size_t index) const { return *m_children[index]; }
  const std::vector<SceneObject*>& GetChildren() const { return m_children; }
  SceneObject* FindChild(std::string_view name) const;      // direct children only
  SceneObject* FindPath(std::string_view path) const;       // "Visit/Front"
  SceneObject* FindRecursive(std::string_view name) const;  // direct children first, then depth first

  // ---- transform ----
  Vector3 GetLocalPosition() const { return m_localPosition; }
  void SetLocalPosition(Vector3 position);
  Quaternion GetLocalRotation() const { return m_localRotation; }
  void SetLocalRotation(const Quaternion& rotation);
  Vector3 GetLocalScale() const { return m_localScale; }
  void SetLocalScale(Vector3 scale);

  const Matrix4& GetLocalToWorld() const;
  Vector3 GetPosition() const { return Vector3(GetLocalToWorld()[3]); }
  void SetPosition(Vector3 position);
  Quaternion GetRotation() const;
  void SetRotation(const Quaternion& rotation);
  Vector3 GetForward() const { return rotate(GetRotation(), kForward); }
  // A counter that increases whenever the world transform changes, for code that caches the transform.
  uint32_t GetMoves() const;

  // ---- components ----
  template <class T, class... Arguments>
  T& AddComponent(Arguments&&... arguments) {
    auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& added = *component;
    Attach(std::move(component), ComponentHooks::Of<T>());
    return added;
  }
  Component& Attach(std::unique_ptr<Component> component, ComponentHooks hooks);

  // The first component of a type or of a derived type; null if there is none.
  template <class T>
  T* GetComponent() const {
    for (auto& component : m_components)
      if (CanSee(*component))
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  // Searches this object and then its direct parent.
  template <class T>
  T* GetComponentHereOrInParent() const {
    T* found = GetComponent<T>();
    return found || !m_parent ? found : m_parent->GetComponent<T>();
  }
  // Searches this object and all its descendants depth first, including inactive ones.
  template <class T>
  T* GetComponentInTree() const {
    if (T* found = GetComponent<T>()) return found;
    for (SceneObject* child : m_children)
      if (CanSee(*child))
        if (T* found = child->GetComponentInTree<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponentsInTree() const {
    std::vector<T*> all;
    CollectInTree(all);
    return all;
  }
  const std::vector<std::unique_ptr<Component>>& GetComponents() const { return m_components; }

 private:
  friend class Scenes;
  friend class ObjectTemplate;
  friend class Component;

  template <class T>
  void CollectInTree(std::vector<T*>& all) const {
    for (auto& component : m_components)
      if (CanSee(*component))
        if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    for (SceneObject* child : m_children)
      if (CanSee(*child)) child->CollectInTree(all);
  }
  // Lookups skip destroyed objects and components, unless this object is itself destroyed.
  bool CanSee(const Referable& part) const { return part.IsAlive() || !IsAlive(); }
  // Adds a component without calling its OnCreate.
  Component& Insert(std::unique_ptr<Component> component);
  void UpdateActive();
  void MarkMoved();

  std::string m_name, m_tag;
  int m_layer = 0;
  bool m_active = true, m_activeInTree = true;
  size_t m_index = 0;  // in the list of all objects
  SceneObject* m_parent = nullptr;
  std::vector<SceneObject*> m_children;
  std::vector<std::unique_ptr<Component>> m_components;

  Vector3 m_localPosition{0}, m_localScale{1};
  Quaternion m_localRotation{1, 0, 0, 0};
  mutable Matrix4 m_localToWorld{1};
  mutable bool m_isTransformStale = true;
  uint32_t m_moves = 0;
};
