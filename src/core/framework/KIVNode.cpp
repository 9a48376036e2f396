/*
 * Keeps the links between nodes in step in both directions: attaching records the child in one
 * list and the holder in the other, so that the destructor can find and undo both.
 */
#include "core/framework/KIVNode.h"

#include <algorithm>

KIVNode::~KIVNode() {
  for (KIVNode* holder : m_Holders) std::erase(holder->m_Children, this);
  for (KIVNode* child : m_Children) {
    std::erase(child->m_Holders, this);
    if (child->m_Parent == this) child->m_Parent = nullptr;
  }
}

KIVNode* KIVNode::GetNextChildAfter(const KIVNode* afterChild) const {
  auto found = std::find(m_Children.begin(), m_Children.end(), afterChild);
  return found == m_Children.end() || ++found == m_Children.end() ? nullptr : *found;
}

KIVNode& KIVNode::AttachNode(KIVNode& node) {
  m_Children.push_back(&node);
  node.m_Holders.push_back(this);
  node.m_Parent = this;
  return node;
}

KIVNode& KIVNode::MoveChild(KIVNode& node, const KIVNode& after) {
  auto from = std::find(m_Children.begin(), m_Children.end(), &node);
  auto to = std::find(m_Children.begin(), m_Children.end(), &after);
  if (from == m_Children.end() || to == m_Children.end()) return node;
  // In a b c d, moving a behind c gives b c a d, and moving d behind a gives a d b c.
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else if (to < from)
    std::rotate(to + 1, from, from + 1);
  return node;
}
