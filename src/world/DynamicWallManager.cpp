/*
 * Keeps the map from cell to post current and derives from it which posts are joined and where the
 * gates go. Registering, removing or moving a post only sets a flag, and Process handles all such
 * changes together on its next call. It rebuilds the map first, then hands each mapped post its
 * neighbours, and chooses the gates last, because both later steps look posts up by cell.
 */
#include "world/DynamicWallManager.h"

#include <algorithm>
#include <deque>

void DynamicWallManager::RegisterWall(const Ref<DynamicWall>& wall) {
  if (std::find(m_Walls.begin(), m_Walls.end(), wall) != m_Walls.end()) return;
  m_Walls.push_back(wall);
  m_WallsDirty = true;
}

void DynamicWallManager::DeRegisterWall(const DynamicWall*) { m_WallsDirty = true; }  // its Ref is already null here
void DynamicWallManager::OnWallMoved(const DynamicWall*) { m_WallsDirty = true; }

DynamicWall* DynamicWallManager::GetWall(DynamicWall::Cell cell) const {
  const auto found = m_WallMap.find(cell);
  return found == m_WallMap.end() ? nullptr : found->second.Get();
}

void DynamicWallManager::Reset() {
  m_Walls.clear();
  m_WallMap.clear();
}

void DynamicWallManager::Process() {
  if (!m_WallsDirty) return;
  m_WallsDirty = false;
  m_WallMap.clear();
  // Removed posts are null by now, and the loop below dereferences each entry.
  std::erase_if(m_Walls, [](const Ref<DynamicWall>& wall) { return !wall; });
  for (const auto& wall : m_Walls) {
    // Dragged posts stay out of the map, so no neighbour or run can find them. If two posts share
    // a cell, the one registered later takes it.
    if (wall->IsBeingDragged())
      wall->SetNeighbors({}, {});
    else
      m_WallMap[wall->GetLocationID()] = wall;
  }
  for (const auto& [cell, wall] : m_WallMap)
    wall->SetNeighbors(GetWall(wall->GetLocationIDPlusXAxis()), GetWall(wall->GetLocationIDPlusZAxis()));
  GateRefresh();
}

// Runs of one or two posts have no gate, runs of up to six posts have one near the middle, and longer runs have one at
// the start. In addition, every fifth post has a gate.
static bool isGate(int post, int length) {
  // In a run of 11, posts 0, 5 and 10 get gates. A run of 6 gets them at 2 and 5, a run of 3 at 0.
  if (post > 0 && post % 5 == 0) return true;
  if (length < 3) return false;
  return post == (length > 6 ? 0 : length / 2 - 1);
}

void DynamicWallManager::GateRefresh() {
  const auto refresh = [this](auto isDirty, auto setGate, auto before, auto after) {
    for (const auto& [cell, wall] : m_WallMap) {
      if (!wall || !(wall.Get()->*isDirty)()) continue;
      // The walk goes to both ends, so index 0 is the post with the lowest x or z, whichever post
      // it began with.
      std::deque<DynamicWall*> run{wall.Get()};
      while (DynamicWall* previous = GetWall((run.front()->*before)())) run.push_front(previous);
      while (DynamicWall* next = GetWall((run.back()->*after)())) run.push_back(next);
      for (size_t i = 0; i < run.size(); i++) (run[i]->*setGate)(isGate(int(i), int(run.size())));
    }
  };
  using Wall = DynamicWall;
  refresh(&Wall::GateRefreshDirtyX, &Wall::SetIsGateX, &Wall::GetLocationIDMinusXAxis, &Wall::GetLocationIDPlusXAxis);
  refresh(&Wall::GateRefreshDirtyZ, &Wall::SetIsGateZ, &Wall::GetLocationIDMinusZAxis, &Wall::GetLocationIDPlusZAxis);
}
