#include "Kiv/SVG/scene/SVGEntityStore.h"

#include "Kiv/SVG/scene/SVGEntity.h"

constexpr size_t kFirstBlockBytes = 8 * 1024;  // some twenty entities; each further block is larger

SVGEntityStore::SVGEntityStore() : m_blocks(kFirstBlockBytes) {}

// Destroys the newest entity first: it has no children left, and its frame is first in its parent's list.
SVGEntityStore::~SVGEntityStore() {
  while (!m_kept.empty()) m_kept.pop_back();
  for (auto entity = m_made.rbegin(); entity != m_made.rend(); ++entity) std::destroy_at(*entity);
}

SVGEntity& SVGEntityStore::Keep(std::unique_ptr<SVGEntity> entity) { return *m_kept.emplace_back(std::move(entity)); }
