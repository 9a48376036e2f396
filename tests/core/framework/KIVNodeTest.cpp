/*
 * Builds small trees from nodes on the stack and the heap and checks the order of the children,
 * the links left after a node is destroyed, and set-up steps that need several calls.
 */
#include <gtest/gtest.h>
#include <memory>

#include "core/framework/KIVNode.h"

namespace {

TEST(KIVNode, KeepsItsChildrenInOrder) {
  KIVNode root, a, b, c, stranger;
  for (KIVNode* node : {&a, &b, &c}) root.AttachNode(*node);
  using Nodes = std::vector<KIVNode*>;

  // The moved child lands directly behind the second argument, whichever way it travels: a, b, c
  // becomes b, c, a here, and moving a to b then gives b, a, c.
  root.MoveChild(a, c);
  EXPECT_EQ(root.GetChildren(), (Nodes{&b, &c, &a}));
  root.MoveChild(a, b);
  EXPECT_EQ(root.GetChildren(), (Nodes{&b, &a, &c}));
  root.MoveChild(a, stranger);  // not a child: nothing changes
  root.MoveChild(stranger, a);
  root.MoveChild(a, a);
  EXPECT_EQ(root.GetChildren(), (Nodes{&b, &a, &c}));

  EXPECT_EQ(root.GetFirstChild(), &b);
  EXPECT_EQ(b.GetNextSibling(), &a);
  EXPECT_EQ(c.GetNextSibling(), nullptr);
  EXPECT_EQ(root.GetNextSibling(), nullptr);
  EXPECT_EQ(a.GetFirstChild(), nullptr);
}

TEST(KIVNode, IsRemovedFromItsParentsWhenDestroyed) {
  KIVNode first;
  auto second = std::make_unique<KIVNode>(), node = std::make_unique<KIVNode>();
  KIVNode other;
  first.AttachNode(*node);
  second->AttachNode(*node);
  second->AttachNode(other);
  EXPECT_EQ(node->GetParent(), second.get());
  // GetParent names the latest parent, yet the first one still lists the node, so its destruction
  // has to clear both lists.
  EXPECT_EQ(first.GetFirstChild(), node.get());

  node.reset();
  EXPECT_TRUE(first.GetChildren().empty());
  EXPECT_EQ(second->GetChildren().size(), 1u);
  second.reset();
  EXPECT_EQ(other.GetParent(), nullptr);
}

TEST(KIVNode, RepeatsASetUpStepUntilItSucceeds) {
  struct Slow : KIVNode {
    bool Instance() override { return ++m_asked >= 2; }
    int m_asked = 0;
  } node;
  // Instance succeeds on its second call, so the last two of the four rounds must not ask again.
  for (int i = 0; i < 4; ++i) node.RunInstance();
  EXPECT_EQ(node.m_asked, 2);
  EXPECT_TRUE(node.IsInstanced());
  EXPECT_FALSE(node.IsInitialized());
}

}  // namespace
