#pragma once
#include <map>
#include <utility>

#include "core/framework/Singleton.h"
#include "world/SmallBuildings.h"

// One post of a wall. It reaches out to the posts in the next cells along x and z; some of these pieces are gates.
class DynamicWall : public Decoration {
 public:
  using Cell = std::pair<int, int>;  // x, z

  void OnStart() override;
  void OnLateStep() override;
  void OnDestroy() override;
  void OnBuildingMoved() override;

  void SetNeighbors(const Ref<DynamicWall>& x, const Ref<DynamicWall>& z);
  void SetIsGateX(bool isGate);
  void SetIsGateZ(bool isGate);
  bool GateRefreshDirtyX() const { return m_X.refreshDirty; }
  bool GateRefreshDirtyZ() const { return m_Z.refreshDirty; }
  void SetGateRefreshDirtyX(bool dirty) { m_X.refreshDirty = dirty; }
  void SetGateRefreshDirtyZ(bool dirty) { m_Z.refreshDirty = dirty; }
  Cell GetLocationID() const;
  Cell GetLocationIDPlusXAxis() const { return Step(1, 0); }
  Cell GetLocationIDPlusZAxis() const { return Step(0, 1); }
  Cell GetLocationIDMinusXAxis() const { return Step(-1, 0); }
  Cell GetLocationIDMinusZAxis() const { return Step(0, -1); }
  static std::shared_ptr<const ObjectTemplate> GetPrefab(const std::string& path);

 private:
  // The piece towards the next post along one axis.
  struct Side {
    bool refreshDirty = true, isGate = false, sectionIsGate = false;
    Ref<SceneObject> section;
    Ref<DynamicWall> neighbor;
  };
  Cell Step(int x, int z) const;
  void UpdateSection(Side& side, const char* plain, const char* gate);
  Side m_X, m_Z;
  bool m_WallSectionsDirty = false;
};

// Knows which cell holds which post, links neighbours and decides where gates are.
class DynamicWallManager : public Singleton<DynamicWallManager> {
 public:
  void RegisterWall(const Ref<DynamicWall>& wall);
  void DeRegisterWall(const DynamicWall* wall);
  void OnWallMoved(const DynamicWall* wall);
  DynamicWall* GetWall(DynamicWall::Cell cell) const;
  void Process();
  void GateRefresh();
  void Reset();

 private:
  friend class Singleton<DynamicWallManager>;
  DynamicWallManager() = default;
  std::vector<Ref<DynamicWall>> m_Walls;
  std::map<DynamicWall::Cell, Ref<DynamicWall>> m_WallMap;
  bool m_WallsDirty = false;
};
