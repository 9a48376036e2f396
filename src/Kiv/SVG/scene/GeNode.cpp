/*
 * Keeps a scene tree in raw links: a parent points to its first and last child, and siblings form
 * a doubly linked list. AddChildAfter and RemoveChild do the linking and keep the parent of each
 * transform in step with it. Nodes are not owned here, so destroying one only detaches it.
 */
#include "Kiv/SVG/scene/GeNode.h"

#include "core/framework/debug/Debug.h"

GeNode::~GeNode() { GeNode::Destroy(); }

void GeNode::SetName(std::string_view name) {
  // The new string is made before the old one is freed, so the argument may be a view of the
  // current name.
  m_ownName = std::make_unique<std::string>(name);
  m_Name = *m_ownName;
}

bool GeNode::IsWithin(const GeNode& ancestor) const {
  const GeNode* node = this;
  while (node && node != &ancestor) node = node->m_Parent;
  return node != nullptr;
}

GeNode& GeNode::AddChildAfter(GeNode& node, GeNode* previous) {
  if (IsWithin(node) || previous == &node || (previous && previous->m_Parent != this)) return node;
  // Must come before previous->m_Next is read, which may be this very node. Moving B behind A in
  // A, B, C would otherwise link B to itself.
  if (node.m_Parent) node.m_Parent->RemoveChild(node);
  node.m_Parent = this;
  node.m_Pivot.SetParent(&m_Pivot);
  node.m_Prev = previous;
  node.m_Next = previous ? previous->m_Next : m_FirstChild;
  // At either end of the list, the parent's first or last pointer takes the place of the missing
  // sibling's link.
  GeNode*& linkBefore = node.m_Prev ? node.m_Prev->m_Next : m_FirstChild;
  GeNode*& linkAfter = node.m_Next ? node.m_Next->m_Prev : m_LastChild;
  linkBefore = linkAfter = &node;
  return node;
}

bool GeNode::RemoveChild(GeNode& child) {
  Kiv::Debug::Assert(child.m_Parent == this, "GeNode: Wrong parent");
  if (child.m_Parent != this) return false;
  GeNode*& linkBefore = child.m_Prev ? child.m_Prev->m_Next : m_FirstChild;
  GeNode*& linkAfter = child.m_Next ? child.m_Next->m_Prev : m_LastChild;
  linkBefore = child.m_Next;
  linkAfter = child.m_Prev;
  child.m_Parent = child.m_Prev = child.m_Next = nullptr;
  child.m_Pivot.SetParent(nullptr);
  return true;
}

void GeNode::Destroy() {
  if (m_Parent) m_Parent->RemoveChild(*this);
  while (m_LastChild) RemoveChild(*m_LastChild);
}

void GeNode::DestroyHierarchy() {
  for (GeNode *child = m_FirstChild, *next; child; child = next) {
    // Read first, because Destroy clears the child's links.
    next = child->m_Next;
    child->DestroyHierarchy();
    child->Destroy();
  }
}

GeNode* GeNode::Next(GeNode* from, std::string_view name) {
  while (from && from->m_Name != name) from = from->m_Next;
  return from;
}

GeNode* GeNode::Previous(GeNode* from, std::string_view name) {
  while (from && from->m_Name != name) from = from->m_Prev;
  return from;
}
