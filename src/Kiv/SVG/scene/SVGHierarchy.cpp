/*
 * Flattens a scene into a list, finds entities in it by name and draws the tree. Serialize fills
 * m_Nodes, and the first FastFind after it builds a sorted table of name hashes that point into
 * that list by index. Drawing ignores the list and walks the live tree, with a stack of clip
 * regions that must be balanced when each sibling list ends.
 */
#include "Kiv/SVG/scene/SVGHierarchy.h"

#include <algorithm>
#include <functional>

#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"

namespace {

// Lists the descendants depth first, without the parent itself: children B and C, with D below B,
// give B, D, C.
void collect(const SVGEntity& parent, std::vector<SVGEntity*>& nodes) {
  for (SVGEntity* child = parent.FirstChild(); child; child = child->NextSibling()) {
    nodes.push_back(child);
    collect(*child, nodes);
  }
}

size_t hashOf(std::string_view name) { return std::hash<std::string_view>()(name); }

}  // namespace

// The table holds indices into m_Nodes, so both are cleared together.
void SVGHierarchy::Serialize() {
  m_Nodes.clear();
  m_FastFindTable.clear();
  collect(*this, m_Nodes);
}

SVGEntity* SVGHierarchy::FastFind(std::string_view name, const std::type_info& type) {
  if (name.empty()) return nullptr;
  if (m_FastFindTable.empty()) {
    for (uint32_t i = 0; i < m_Nodes.size(); i++) m_FastFindTable.push_back({hashOf(m_Nodes[i]->GetName()), i});
    std::sort(m_FastFindTable.begin(), m_FastFindTable.end());
  }
  const size_t hash = hashOf(name);
  // Entries sort by hash, then by index, so the search with index 0 lands on the first node of
  // that hash. Of the entries {5, 2} and {5, 7}, node 2 is tried first. Comparing the name as well
  // rules out hash collisions.
  for (auto entry = std::lower_bound(m_FastFindTable.begin(), m_FastFindTable.end(), NameEntry{hash, 0});
       entry != m_FastFindTable.end() && entry->hash == hash; entry++) {
    SVGEntity& node = *m_Nodes[entry->node];
    if (node.GetName() == name && typeid(node) == type) return &node;
  }
  return nullptr;
}

void SVGHierarchy::Render() {
  SVGGroup::Render();
  RenderTraverse(FirstChild());
  // RenderTraverse closes only regions that were opened after it started, so the root's own region
  // is closed here.
  if (IsClipBox()) PopClipRegion();
  m_ClipSyncState.Touch();
}

// A region pushed by one sibling also clips the later siblings and ends with their list: if the
// stack grows from 1 to 3, two are popped. Skipping an entity skips its whole subtree.
void SVGHierarchy::RenderTraverse(SVGEntity* first) {
  const size_t clips = m_ClipStack.size();
  for (SVGEntity* entity = first; entity; entity = entity->NextSibling()) {
    SVGMetrics::NodesTraversed++;
    if (!entity->VisibleForRender()) continue;
    if (s_EnableClipping && entity->GetSVGEntityType() == SVGEntityType_Group && IsOutsideScreen(*entity)) {
      SVGMetrics::NodesClipped++;
      continue;
    }
    SVGMetrics::NodesRendered++;
    entity->Render();
    if (entity->FirstChild()) RenderTraverse(entity->FirstChild());
  }
  while (m_ClipStack.size() > clips) PopClipRegion();
}

bool SVGHierarchy::IsOutsideScreen(SVGEntity& entity) {
  return !entity.GetBounds().Overlaps({s_ScreenClippingTL, s_ScreenClippingBR});
}

void SVGHierarchy::PushClipRegion(SVGEntity& clip) {
  m_ClipStack.push_back(&clip);
  clip.ApplyClip();
}

// The enclosing region has to be applied again, as the inner one replaced it.
void SVGHierarchy::PopClipRegion() {
  if (!m_ClipStack.empty()) m_ClipStack.pop_back();
  if (!m_ClipStack.empty())
    m_ClipStack.back()->ApplyClip();
  else if (TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get())
    renderer->ApplyClip({-2, -2, 2, 2});
}

// The settings are static and so apply to all scenes.
void SVGHierarchy::SetScreenClipping(bool enable, Vector2 tl, Vector2 br) {
  s_EnableClipping = enable;
  s_ScreenClippingTL = tl;
  s_ScreenClippingBR = br;
}

void SVGHierarchy::RefreshAssets() {
  // Collected afresh, so that entities added since the last Serialize are included.
  std::vector<SVGEntity*> entities;
  collect(*this, entities);
  for (SVGEntity* entity : entities) entity->RefreshAssets();
}
