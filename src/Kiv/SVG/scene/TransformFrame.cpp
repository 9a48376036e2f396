/*
 * Keeps frames in a tree of linked child lists and computes their world matrices on demand. A
 * change marks a frame and its descendants dirty, and GetWorldMatrix brings the ancestors up to
 * date before it caches a result. Frames do not own each other: destroying one only unlinks it and
 * its children.
 */
#include "Kiv/SVG/scene/TransformFrame.h"

#include "Kiv/SVG/SVGMetrics.h"

TransformFrame::~TransformFrame() {
  RemoveFromParent();
  for (TransformFrame* child = m_FirstChild; child;) {
    // Read first, because the child's link is cleared next.
    TransformFrame* next = child->m_NextSibling;
    child->m_Parent = child->m_NextSibling = nullptr;
    child = next;
  }
}

void TransformFrame::SetParent(TransformFrame* parent) {
  // The frame has a single sibling link, so it must leave its old list before it joins another.
  RemoveFromParent();
  if (parent) {
    m_Parent = parent;
    m_NextSibling = parent->m_FirstChild;
    parent->m_FirstChild = this;
  }
  Touch();
}

void TransformFrame::RemoveFromParent() {
  if (!m_Parent) return;
  // Points at the link that leads to a child, so the first child is removed in the same way as
  // later ones.
  TransformFrame** link = &m_Parent->m_FirstChild;
  while (*link && *link != this) link = &(*link)->m_NextSibling;
  if (*link) *link = m_NextSibling;
  m_Parent = m_NextSibling = nullptr;
}

// All descendants of a dirty frame are dirty already, since updating a frame also updates its ancestors.
void TransformFrame::TouchWorld() {
  m_WorldDirty = true;
  for (TransformFrame* child = m_FirstChild; child; child = child->m_NextSibling)
    if (!child->m_WorldDirty) child->TouchWorld();
}

Matrix4 TransformFrame::GetLocalMatrix() const {
  Matrix4 local = placement(Vector3(0), m_Rot, Vector3(m_Scale));
  // Replaces the whole column, so that the position's w is kept too.
  local[3] = m_Pos;
  return local;
}

const Matrix4& TransformFrame::GetWorldMatrix() {
  if (!m_WorldDirty) return m_World;
  m_World = GetLocalMatrix();
  if (m_Parent) {
    const Matrix4& parent = m_Parent->GetWorldMatrix();
    for (int axis = 0; axis < 3; axis++) m_World[axis] = Vector4(transformDirection(parent, Vector3(m_World[axis])), 0);
    // With an unrotated, unscaled parent at x = 10 and this frame at x = 3, the result is x = 13.
    m_World[3] = parent[3] + Vector4(transformDirection(parent, Vector3(m_Pos)), 0);
  }
  m_WorldDirty = false;
  SVGMetrics::WorldMatrixCalculated++;
  return m_World;
}
