#pragma once
#include <map>
#include <vector>

#include "core/framework/Singleton.h"
#include "world/DynamicWall.h"

// Knows which cell holds which post of a wall. After any change it links the posts anew and decides where in each
// straight run the gates are.
class DynamicWallManager : public Singleton<DynamicWallManager> {
 public:
  void RegisterWall(const Ref<DynamicWall>& wall);
  void DeRegisterWall(const DynamicWall* wall);
  void OnWallMoved(const DynamicWall* wall);
  DynamicWall* GetWall(DynamicWall::Cell cell) const;  // null where none stands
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
