/*
 * Maintains the state that scene objects derive from their parents: whether they are active, and
 * their world transform. Activity is pushed down the tree as soon as it changes. The world matrix
 * is only marked stale on the way down, and rebuilt from the parents when somebody asks for it.
 * Creation callbacks, destruction and the change of parent go through Scenes.
 */
#include "engine/objects/SceneObject.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/objects/Scenes.h"

void SceneObject::SetLayer(int layer, bool withChildren) {
  m_layer = layer;
  if (withChildren)
    for (SceneObject* child : m_children) child->SetLayer(layer, true);
}

std::string SceneObject::GetPath() const { return (m_parent ? m_parent->GetPath() : "") + "/" + m_name; }

void SceneObject::Destroy() { Scenes::Destroyed(*this); }

// ---- activity ----

void SceneObject::SetActive(bool active) {
  m_active = active;
  UpdateActive();
}

void SceneObject::UpdateActive() {
  const bool active = m_active && (!m_parent || m_parent->m_activeInTree);
  // Descendants depend on this object only through m_activeInTree, so if it is unchanged the whole
  // subtree can be skipped.
  if (active == m_activeInTree) return;
  m_activeInTree = active;
  for (auto& component : m_components) {
    component->m_isObjectActive = active;
    // A component created under an inactive object may not have started yet, so activation passes
    // it on. One whose creation has not been announced is left alone.
    if (active && component->m_created && !component->m_started) Scenes::Starting(*component);
  }
  for (SceneObject* child : m_children) child->UpdateActive();
}

// ---- hierarchy ----

void SceneObject::SetParent(SceneObject* parent, bool keepWorldTransform) {
  if (parent == m_parent) return;
  // The walk begins at the new parent itself, so an object is also refused as its own parent. A
  // cycle would make the recursive methods endless.
  for (const SceneObject* above = parent; above; above = above->m_parent)
    if (above == this) {
      logError("An object cannot be its own descendant: " + GetPath());
      return;
    }

  // Both must be read before ChangeParent, since they depend on the old parent. Reading the matrix
  // also clears the stale flag, without which MarkMoved below would return early and not count the
  // move.
  const Matrix4 transform = GetLocalToWorld();
  const Quaternion rotation = GetRotation();
  Scenes::ChangeParent(*this, parent);
  if (keepWorldTransform) {
    // With an unrotated, unscaled parent at (10, 0, 0), an object at world position (12, 0, 0)
    // gets the local position (2, 0, 0).
    const Matrix4 local = parent ? inverted(parent->GetLocalToWorld()) * transform : transform;
    m_localPosition = Vector3(local[3]);
    m_localRotation = parent ? inverted(parent->GetRotation()) * rotation : rotation;
    m_localScale =
        Vector3(glm::length(Vector3(local[0])), glm::length(Vector3(local[1])), glm::length(Vector3(local[2])));
  }
  MarkMoved();
  UpdateActive();
  // A child must not outlive its parent, so joining a destroyed one destroys this object too.
  if (parent && !parent->IsAlive()) Destroy();
}

SceneObject* SceneObject::FindChild(std::string_view name) const {
  for (SceneObject* child : m_children)
    if (child->m_name == name && CanSee(*child)) return child;
  return nullptr;
}

SceneObject* SceneObject::FindPath(std::string_view path) const {
  const size_t slash = path.find('/');
  if (slash == path.npos) return FindChild(path);
  // Several children may share a name; the path may go on below any of them.
  for (SceneObject* child : m_children)
    if (child->m_name == path.substr(0, slash) && CanSee(*child))
      if (SceneObject* found = child->FindPath(path.substr(slash + 1))) return found;
  return nullptr;
}

SceneObject* SceneObject::FindRecursive(std::string_view name) const {
  if (SceneObject* found = FindChild(name)) return found;
  for (SceneObject* child : m_children)
    if (CanSee(*child))
      if (SceneObject* found = child->FindRecursive(name)) return found;
  return nullptr;
}

// ---- transform ----

void SceneObject::SetLocalPosition(Vector3 position) {
  // Setting an equal value leaves GetMoves unchanged, so caches built on it stay valid.
  if (position == m_localPosition) return;
  m_localPosition = position;
  MarkMoved();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
  if (rotation == m_localRotation) return;
  m_localRotation = rotation;
  MarkMoved();
}

void SceneObject::SetLocalScale(Vector3 scale) {
  if (scale == m_localScale) return;
  m_localScale = scale;
  MarkMoved();
}

void SceneObject::SetPosition(Vector3 position) {
  // The inverse matrix also undoes the parent's scale: under an unrotated parent at (10, 0, 0)
  // with scale 2, world (14, 0, 0) becomes local (2, 0, 0).
  SetLocalPosition(m_parent ? transformPoint(inverted(m_parent->GetLocalToWorld()), position) : position);
}

void SceneObject::SetRotation(const Quaternion& rotation) {
  SetLocalRotation(m_parent ? inverted(m_parent->GetRotation()) * rotation : rotation);
}

Quaternion SceneObject::GetRotation() const {
  return m_parent ? m_parent->GetRotation() * m_localRotation : m_localRotation;
}

const Matrix4& SceneObject::GetLocalToWorld() const {
  if (m_isTransformStale) {
    m_localToWorld = placement(m_localPosition, m_localRotation, m_localScale);
    // This brings the parent up to date first, so an up-to-date object never has a stale ancestor.
    // MarkMoved relies on that when it stops at a stale object.
    if (m_parent) m_localToWorld = m_parent->GetLocalToWorld() * m_localToWorld;
    m_isTransformStale = false;
  }
  return m_localToWorld;
}

uint32_t SceneObject::GetMoves() const {
  GetLocalToWorld();  // MarkMoved counts only the first change after an update
  return m_moves;
}

void SceneObject::MarkMoved() {
  // The descendants of a dirty transform are already dirty.
  if (m_isTransformStale) return;
  m_isTransformStale = true;
  m_moves++;
  for (SceneObject* child : m_children) child->MarkMoved();
}

// ---- components ----

Component& SceneObject::Insert(std::unique_ptr<Component> component) {
  // Set before the component is announced, so that its callbacks can already reach the object.
  component->m_object = this;
  component->m_isObjectActive = m_activeInTree;
  return *m_components.emplace_back(std::move(component));
}

Component& SceneObject::Attach(std::unique_ptr<Component> component, ComponentHooks hooks) {
  Component& added = Insert(std::move(component));
  Scenes::Created(added, hooks);
  return added;
}
