/*
 * Gives each Referable a slot in a shared table of generation numbers. Invalidating an object
 * raises its slot's number, so old Refs stay null even when a new object reuses the slot.
 */
#include "engine/objects/Ref.h"

#include <vector>

uint32_t* Referable::s_generations = nullptr;

namespace {

struct Slots {
  std::vector<uint32_t> generations, unused;
};
// Never destroyed, since static objects may test references until the process exits.
Slots& slots() {
  static Slots& all = *new Slots;
  return all;
}

}  // namespace

Referable::Referable() {
  Slots& all = slots();
  if (all.unused.empty()) {
    m_slot = uint32_t(all.generations.size());
    all.generations.push_back(0);
    // Growing the vector may move its storage, so the pointer must be refreshed.
    s_generations = all.generations.data();
  } else {
    m_slot = all.unused.back();
    all.unused.pop_back();
  }
  m_generation = s_generations[m_slot];
}

Referable::~Referable() {
  if (IsAlive()) Invalidate();
  slots().unused.push_back(m_slot);
}

void Referable::Invalidate() { s_generations[m_slot]++; }
