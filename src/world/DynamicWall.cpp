/*
 * Shows a wall's connections to up to two neighbors, one along x and one along z, each as a plain
 * or a gate section. Starting, moving, dragging and destruction are reported to
 * DynamicWallManager. SetNeighbors and SetIsGate only store their input and mark the sections
 * dirty; OnLateStep then rebuilds what differs, so several changes before it cost one update.
 */
#include "world/DynamicWall.h"

#include <cmath>
#include <map>

#include "engine/files/Resources.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"
#include "world/DynamicWallManager.h"

void DynamicWall::OnStart() {
  DynamicWallManager::Instance().RegisterWall(this);
  Decoration::OnStart();
}

void DynamicWall::OnDestroy() {
  DynamicWallManager::Instance().DeRegisterWall(this);
  Decoration::OnDestroy();
}

void DynamicWall::OnBuildingMoved() {
  DynamicWallManager::Instance().OnWallMoved(this);
  Decoration::OnBuildingMoved();
}

DynamicWall::Cell DynamicWall::GetCell(int dx, int dz) const {
  const Vector3 position = GetPosition();
  // Rounding down matters below zero: -0.5 belongs to cell -1, while a plain cast would put it in
  // cell 0 together with 0.5.
  return {int(std::floor(position.x)) + dx, int(std::floor(position.z)) + dz};
}

void DynamicWall::SetNeighbors(const Ref<DynamicWall>& x, const Ref<DynamicWall>& z) {
  m_X.neighbor = x;
  m_Z.neighbor = z;
  m_X.gateRefreshDirty = m_Z.gateRefreshDirty = true;
  m_WallSectionsDirty = true;
}

void DynamicWall::SetIsGate(Side& side, bool isGate) {
  side.isGate = isGate;
  side.gateRefreshDirty = false;
  m_WallSectionsDirty = true;
}

// ---- sections ----

void DynamicWall::OnLateStep() {
  // True once when a drag starts and once when it ends. It runs before the dirty check, so
  // sections marked during the call are updated in this same step.
  if (m_StandsApart != IsBeingDragged()) {
    m_StandsApart = !m_StandsApart;
    DynamicWallManager::Instance().OnWallMoved(this);
  }
  if (!m_WallSectionsDirty) return;
  m_WallSectionsDirty = false;
  UpdateSection(m_X, "XAxis", "XAxisGate");
  UpdateSection(m_Z, "ZAxis", "ZAxisGate");
}

void DynamicWall::UpdateSection(Side& side, const char* plain, const char* gate) {
  // Only the presence of a neighbor counts, so swapping one for another keeps the section.
  if (bool(side.section) == bool(side.neighbor) && side.sectionIsGate == side.isGate) return;
  if (side.section) side.section->Destroy();
  side.section = {};
  side.sectionIsGate = side.isGate;
  if (!side.neighbor) return;
  const std::string path = GetDatabaseObjectString(side.isGate ? gate : plain);
  if (const auto prefab = path.empty() ? nullptr : GetPrefab(path)) {
    side.section = &Scenes::Instantiate(*prefab, &GetObject());
    side.section->SetLocalPosition(Vector3(0));
  }
}

std::shared_ptr<const ObjectTemplate> DynamicWall::GetPrefab(const std::string& path) {
  // Holds null for a template that does not exist.
  static std::map<std::string, std::shared_ptr<const ObjectTemplate>> s_Prefabs;
  // A new path is entered with null first, so a failed load is remembered and not tried again.
  const auto [prefab, isNew] = s_Prefabs.try_emplace(path);
  if (isNew) prefab->second = Resources::LoadTemplate(path);
  return prefab->second;
}
