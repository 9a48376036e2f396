#pragma once
#include <map>
#include <vector>

#include "core/framework/Singleton.h"
#include "world/DynamicWall.h"

// Maps grid cells to wall posts. After any change it connects neighbouring posts again and chooses the gates of each
// straight run.
class DynamicWallManager : public Singleton<DynamicWallManager> {
 public:
  void RegisterWall(const Ref<DynamicWall>& wall);
  void DeRegisterWall(const DynamicWall* wall);
  void OnWallMoved(const DynamicWall* wall);
  DynamicWall* GetWall(DynamicWall::Cell cell) const;  // null for a cell without a post
  void Process();                                      // once a frame
  void GateRefresh();
  void Reset();

 private:
  friend class Singleton<DynamicWallManager>;
  DynamicWallManager() = default;

  std::vector<Ref<DynamicWall>> m_Walls;
  std::map<DynamicWall::Cell, Ref<DynamicWall>> m_WallMap;
  bool m_WallsDirty = false;
};
