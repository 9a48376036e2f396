#pragma once
#include <string>
#include <vector>

#include "engine/objects/Ref.h"

// A node of the interface tree: what pages, layers, buttons and vector scenes have in common. The menu root walks the
// tree.
//
// Set-up comes in two steps, Instance and Initialize, each retried at the next set-up until it returns true.
// Each frame active nodes get Process and Animate, then LateProcess after everything else; active and visible ones are
// drawn.
//
// The tree does not own its nodes. A destroyed node removes itself from every list that holds it.
class KIVNode : public Referable {
 public:
  KIVNode() = default;
  ~KIVNode() override;

  // Creates what the node needs, such as its vector scene.
  virtual bool Instance() { return true; }
  virtual bool Initialize() { return true; }
  virtual void Process() { ++m_ProcessedCount; }
  virtual void LateProcess() {}
  virtual bool Animate() {
    ++m_AnimatedCount;
    return true;
  }
  // `Delta` is the frame's time in seconds.
  virtual void Render(float /*Delta*/) { ++m_RenderedCount; }

  // The two set-up steps, each until it has succeeded once.
  void RunInstance() { m_Instanced = m_Instanced || Instance(); }
  void RunInitialize() { m_Initialized = m_Initialized || Initialize(); }
  bool IsInstanced() const { return m_Instanced; }
  bool IsInitialized() const { return m_Initialized; }

  const std::string& GetName() const { return m_Name; }
  void SetName(std::string name) { m_Name = std::move(name); }
  bool IsActive() const { return m_Active; }
  void SetActive(bool active) { m_Active = active; }
  bool IsVisible() const { return m_Visible; }
  void SetVisible(bool visible) { m_Visible = visible; }
  const std::string& GetRenderGroupName() const { return m_RenderGroupName; }
  void SetRenderGroupName(std::string name) { m_RenderGroupName = std::move(name); }

  KIVNode* GetParent() const { return m_Parent; }
  // Children in attachment order, which is also the traversal order.
  const std::vector<KIVNode*>& GetChildren() const { return m_Children; }
  KIVNode* GetFirstChild() const { return m_Children.empty() ? nullptr : m_Children.front(); }
  KIVNode* GetNextSibling() const { return m_Parent ? m_Parent->GetNextChildAfter(this) : nullptr; }
  // Null for the last child and for a node that is no child.
  KIVNode* GetNextChildAfter(const KIVNode* afterChild) const;

  // Appends a node and becomes its parent. The node also stays in the child list of an earlier parent.
  KIVNode& AttachNode(KIVNode& node);
  // Moves a child to the position behind another one. Does nothing unless both are children.
  KIVNode& MoveChild(KIVNode& node, const KIVNode& after);

  // The time step of this frame in seconds, for all interface animation.
  static inline float g_PollRate = 1.f / 60;

  // How often the base versions of these operations were called since the last reset.
  static void ResetStats() { m_ProcessedCount = m_AnimatedCount = m_RenderedCount = 0; }
  static inline int m_ProcessedCount = 0, m_AnimatedCount = 0, m_RenderedCount = 0;

 private:
  bool m_Instanced = false, m_Initialized = false;
  bool m_Active = true, m_Visible = true;
  std::vector<KIVNode*> m_Children;
  std::vector<KIVNode*> m_Holders;  // all nodes that have this one as a child; the last is the parent
  KIVNode* m_Parent = nullptr;
  std::string m_Name, m_RenderGroupName;
};
