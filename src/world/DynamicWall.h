#pragma once
#include <utility>

#include "world/Decoration.h"

// One post of a wall. It connects to the posts in the next cells along +x and +z, so that adjacent posts form a wall;
// some sections are gates. A post that is being dragged connects to nothing.
class DynamicWall : public Decoration {
 public:
  using Cell = std::pair<int, int>;  // x, z

  void OnStart() override;
  void OnLateStep() override;
  void OnDestroy() override;
  void OnBuildingMoved() override;

  Cell GetLocationID() const { return GetCell(0, 0); }
  Cell GetLocationIDPlusXAxis() const { return GetCell(1, 0); }
  Cell GetLocationIDPlusZAxis() const { return GetCell(0, 1); }
  Cell GetLocationIDMinusXAxis() const { return GetCell(-1, 0); }
  Cell GetLocationIDMinusZAxis() const { return GetCell(0, -1); }

  // ---- for the manager ----
  void SetNeighbors(const Ref<DynamicWall>& x, const Ref<DynamicWall>& z);  // also marks the gates for an update
  bool GateRefreshDirtyX() const { return m_X.gateRefreshDirty; }
  bool GateRefreshDirtyZ() const { return m_Z.gateRefreshDirty; }
  void SetIsGateX(bool isGate) { SetIsGate(m_X, isGate); }
  void SetIsGateZ(bool isGate) { SetIsGate(m_Z, isGate); }

 private:
  // The wall section to the next post along one axis.
  struct Side {
    bool gateRefreshDirty = true;
    bool isGate = false, sectionIsGate = false;
    Ref<SceneObject> section;
    Ref<DynamicWall> neighbor;
  };
  Cell GetCell(int dx, int dz) const;
  void SetIsGate(Side& side, bool isGate);
  void UpdateSection(Side& side, const char* plain, const char* gate);
  static std::shared_ptr<const ObjectTemplate> GetPrefab(const std::string& path);

  Side m_X, m_Z;
  bool m_WallSectionsDirty = false;
  bool m_StandsApart = true;  // not connected, because it is being dragged
};
