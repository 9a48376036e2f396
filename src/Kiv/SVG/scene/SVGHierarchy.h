#pragma once
#include <vector>

#include "Kiv/SVG/scene/SVGGroup.h"

// The root of a scene. It knows all entities by name and draws them.
class SVGHierarchy final : public SVGGroup {
 public:
  // Indexes the entities and their names. Entities that are added or renamed later are still found, but more slowly.
  void Serialize();
  const std::vector<SVGEntity*>& GetNodes() const { return m_Nodes; }  // parents before their children
  int GetNumHierarchyNodes() const { return int(m_Nodes.size()); }
  SVGEntity* GetHierarchyNode(int index) const { return m_Nodes[size_t(index)]; }
  // The first entity of that name and exactly that class as of the last Serialize, or null.
  SVGEntity* FastFind(std::string_view name, const std::type_info& type);

  // Draws the scene: parents before their children, later siblings over earlier ones.
  void Render() override;
  void RenderTraverse(SVGEntity* first);  // draws `first` and its later siblings
  void PushClipRegion(SVGEntity& clip);
  void PopClipRegion();
  // Skips all groups outside this rectangle of the scene.
  static void SetScreenClipping(bool enable, Vector2 tl, Vector2 br);

  void RefreshAssets() override;  // of everything in the scene
  // Whether the scene was drawn since `sync` was last up to date.
  bool BoundsDirty(GeSyncState& sync) const { return !sync.Sync(m_ClipSyncState); }

 private:
  static bool IsOutsideScreen(SVGEntity& entity);

  std::vector<SVGEntity*> m_Nodes;
  struct NameEntry {
    size_t hash;
    uint32_t node;
    auto operator<=>(const NameEntry&) const = default;
  };
  std::vector<NameEntry> m_FastFindTable;  // sorted; built by the first search
  std::vector<SVGEntity*> m_ClipStack;
  GeSyncState m_ClipSyncState;
  static inline Vector2 s_ScreenClippingTL{0, 0}, s_ScreenClippingBR{1920, 720};
  static inline bool s_EnableClipping = false;
};
