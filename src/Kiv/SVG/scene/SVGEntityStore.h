#pragma once
#include <memory>
#include <memory_resource>
#include <vector>

class SVGEntity;

// An arena that owns the entities of a scene. It allocates them in a few large blocks, because a scene has hundreds
// that are created together, drawn in creation order and destroyed together.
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
  // Takes ownership of an entity that was allocated elsewhere.
  SVGEntity& Keep(std::unique_ptr<SVGEntity> entity);

 private:
  std::pmr::monotonic_buffer_resource m_blocks;
  std::vector<SVGEntity*> m_made;
  std::vector<std::unique_ptr<SVGEntity>> m_kept;
};
