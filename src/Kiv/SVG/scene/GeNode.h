#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "Kiv/SVG/scene/TransformFrame.h"

// A version stamp for detecting changes since the last check.
class GeSyncState {
 public:
  void Reset() { m_TimeStamp = 0; }
  void Touch() { m_TimeStamp++; }
  // Returns whether both stamps were equal, and takes over the other's.
  bool Sync(const GeSyncState& target) {
    const bool wasEqual = m_TimeStamp == target.m_TimeStamp;
    m_TimeStamp = target.m_TimeStamp;
    return wasEqual;
  }

 private:
  int m_TimeStamp = 0;
};

// A node of a vector scene, with a name, tree links and a transform. The name may be empty.
//
// The links do not own nodes. A destroyed node detaches from its parent and from its children.
class GeNode {
 public:
  GeNode() = default;
  GeNode(const GeNode&) = delete;
  GeNode& operator=(const GeNode&) = delete;
  virtual ~GeNode();

  void SetName(std::string_view name);
  // Sets the name without copying; the text must outlive the node.
  void BorrowName(std::string_view name) { m_Name = name; }
  std::string_view GetName() const { return m_Name; }

  // ---- the tree ----
  // Adds a node as the last child or after a sibling, detaching it from its old parent first. A request that would make
  // a cycle is ignored.
  GeNode& AddChild(GeNode& node) { return AddChildAfter(node, m_LastChild); }
  GeNode& AddChildAfter(GeNode& node, GeNode* previous);
  bool RemoveChild(GeNode& child);              // false when it is not a child of this node
  bool IsWithin(const GeNode& ancestor) const;  // true for the ancestor itself too
  // Detaches the node from its parent and from all children. Nothing is freed.
  virtual void Destroy();
  void DestroyHierarchy();  // the same for all descendants

  GeNode* Parent() const { return m_Parent; }
  GeNode* FirstChild() const { return m_FirstChild; }
  GeNode* LastChild() const { return m_LastChild; }
  GeNode* NextSibling() const { return m_Next; }
  GeNode* PreviousSibling() const { return m_Prev; }
  // Return the nearest node with that name, or null.
  GeNode* FirstChild(std::string_view name) const { return Next(m_FirstChild, name); }
  GeNode* LastChild(std::string_view name) const { return Previous(m_LastChild, name); }
  GeNode* NextSibling(std::string_view name) const { return Next(m_Next, name); }
  GeNode* PreviousSibling(std::string_view name) const { return Previous(m_Prev, name); }
  // Return the child after `previous`, or the first one when it is null.
  GeNode* IterateChildren(const GeNode* previous) const { return previous ? previous->m_Next : m_FirstChild; }
  GeNode* IterateChildren(std::string_view name, const GeNode* previous) const {
    return previous ? previous->NextSibling(name) : FirstChild(name);
  }

  // ---- transform ----
  const Vector4& GetPos() const { return m_Pivot.GetPos(); }
  void SetPos(const Vector4& position) { m_Pivot.SetPos(position); }
  const Quaternion& GetRot() const { return m_Pivot.GetRot(); }
  void SetRot(const Quaternion& rotation) { m_Pivot.SetRot(rotation); }
  void SetScale(const Vector4& scale) { m_Pivot.SetScale(scale); }
  void SetScale(float scale) { SetScale(Vector4(scale, scale, scale, 1)); }
  virtual const Vector4& GetScale() const { return m_Pivot.GetScale(); }
  Matrix4 GetLTM() const { return m_Pivot.GetLocalMatrix(); }
  TransformFrame& GetPivot() { return m_Pivot; }

  // The id by which animations find this node; 0 means unbound.
  void SetAnimationId(int id) { m_Id = id; }
  int GetAnimationId() const { return m_Id; }
  int GetUID() const { return m_UID; }  // no two nodes share one

  virtual void Render() {}

  // Converts a pure rotation matrix to a quaternion.
  static Quaternion QuaternionFromMatrix(const Matrix4& m) { return glm::quat_cast(m); }

 private:
  static GeNode* Next(GeNode* from, std::string_view name);
  static GeNode* Previous(GeNode* from, std::string_view name);

  GeNode *m_Parent = nullptr, *m_FirstChild = nullptr, *m_LastChild = nullptr, *m_Prev = nullptr, *m_Next = nullptr;
  int m_Id = 0;
  int m_UID = s_CurrentUID++;
  std::string_view m_Name;
  std::unique_ptr<std::string> m_ownName;  // unless it is borrowed
  TransformFrame m_Pivot;
  static inline int s_CurrentUID = 0;
};
