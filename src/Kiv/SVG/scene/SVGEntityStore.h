#pragma once
#include <memory>
#include <memory_resource>
#include <vector>

class SVGEntity;

// Keeps the entities of a scene until it ends itself. Those that it makes lie side by side in a few large blocks: a
// scene has hundreds, which come together, are drawn in the order in which they came, and go together.
class SVGEntityStore {
 public:
  SVGEntityStore();
  ~SVGEntityStore();

  template <class T, class... Arguments>
  T& Make(Arguments&&... arguments) {
    T* entity = static_cast<T*>(m_blocks.allocate(sizeof(T), alignof(T)));
    m_made.push_back(std::construct_at(entity, std::forward<Arguments>(arguments)...));
    return *entity;
  }
  // One that was made elsewhere.
  SVGEntity& Keep(std::unique_ptr<SVGEntity> entity);

 private:
  std::pmr::monotonic_buffer_resource m_blocks;
  std::vector<SVGEntity*> m_made;
  std::vector<std::unique_ptr<SVGEntity>> m_kept;
};
