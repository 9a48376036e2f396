/*
 * Searches the tree depth first, so a match inside an earlier entity beats a later sibling.
 */
#include "Screen.h"

namespace screens {

const Entity* findEntity(const std::vector<Entity>& entities, const std::string& name) {
  for (auto& entity : entities) {
    if (entity.name == name) return &entity;
    if (auto below = findEntity(entity.children, name)) return below;
  }
  return nullptr;
}

}  // namespace screens
