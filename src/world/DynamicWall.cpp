#include "world/DynamicWall.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "engine/files/Resources.h"
#include "engine/objects/ObjectTemplate.h"
#include "engine/objects/Scenes.h"

// ---- one post ----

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

void DynamicWall::SetNeighbors(const Ref<DynamicWall>& x, const Ref<DynamicWall>& z) {
  m_X.neighbor = x;
  m_Z.neighbor = z;
  m_WallSectionsDirty = true;
}

void DynamicWall::SetIsGateX(bool isGate) {
  m_X.isGate = isGate;
  m_WallSectionsDirty = true;
}
void DynamicWall::SetIsGateZ(bool isGate) {
  m_Z.isGate = isGate;
  m_WallSectionsDirty = true;
}

DynamicWall::Cell DynamicWall::Step(int x, int z) const {
  const Vector3 place = GetPosition();
  return {int(std::floor(place.x)) + x, int(std::floor(place.z)) + z};
}
DynamicWall::Cell DynamicWall::GetLocationID() const { return Step(0, 0); }

std::shared_ptr<const ObjectTemplate> DynamicWall::GetPrefab(const std::string& path) {
  static std::map<std::string, std::shared_ptr<const ObjectTemplate>> s_Prefabs;  // what is missing is remembered, too
  const auto [prefab, isNew] = s_Prefabs.try_emplace(path);
  if (isNew) prefab->second = Resources::LoadTemplate(path);
  return prefab->second;
}

void DynamicWall::OnLateStep() {
  if (!m_WallSectionsDirty) return;
  m_WallSectionsDirty = false;
  UpdateSection(m_X, "XAxis", "XAxisGate");
  UpdateSection(m_Z, "ZAxis", "ZAxisGate");
}

void DynamicWall::UpdateSection(Side& side, const char* plain, const char* gate) {
  if (bool(side.section) == bool(side.neighbor) && side.sectionIsGate == side.isGate) return;
  if (side.section) side.section->Destroy();
  side.section = {};
  side.sectionIsGate = side.isGate;
  if (!side.neighbor) return;
  const std::string path = GetDatabaseObjectString(side.isGate ? gate : plain);
  const auto prefab = path.empty() ? nullptr : GetPrefab(path);
  if (!prefab) return;
  side.section = &Scenes::Instantiate(*prefab, &GetObject());
  side.section->SetLocalPosition(Vector3(0));
}

// ---- all posts ----

void DynamicWallManager::RegisterWall(const Ref<DynamicWall>& wall) {
  if (std::find(m_Walls.begin(), m_Walls.end(), wall) != m_Walls.end()) return;
  m_Walls.push_back(wall);
  m_WallsDirty = true;
}

void DynamicWallManager::DeRegisterWall(const DynamicWall*) { m_WallsDirty = true; }  // it reads as absent by now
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
  std::erase_if(m_Walls, [](const Ref<DynamicWall>& wall) { return !wall; });
  for (const auto& wall : m_Walls) m_WallMap[wall->GetLocationID()] = wall;
  for (const auto& wall : m_Walls) {
    wall->SetNeighbors(GetWall(wall->GetLocationIDPlusXAxis()), GetWall(wall->GetLocationIDPlusZAxis()));
    wall->SetGateRefreshDirtyX(true);
    wall->SetGateRefreshDirtyZ(true);
  }
  GateRefresh();
}

// Where the first gate of a straight run is; -1 in short ones. Every fifth post has one as well.
static int firstGate(int length) { return length < 3 ? -1 : length > 6 ? 0 : length / 2 - 1; }

void DynamicWallManager::GateRefresh() {
  // The same for both directions: how to ask for, and answer, the refresh, and how to step back and on.
  struct Direction {
    bool (DynamicWall::*isDirty)() const;
    void (DynamicWall::*setDirty)(bool);
    void (DynamicWall::*setGate)(bool);
    DynamicWall::Cell (DynamicWall::*before)() const;
    DynamicWall::Cell (DynamicWall::*after)() const;
  };
  constexpr Direction directions[] = {
      {&DynamicWall::GateRefreshDirtyX, &DynamicWall::SetGateRefreshDirtyX, &DynamicWall::SetIsGateX,
       &DynamicWall::GetLocationIDMinusXAxis, &DynamicWall::GetLocationIDPlusXAxis},
      {&DynamicWall::GateRefreshDirtyZ, &DynamicWall::SetGateRefreshDirtyZ, &DynamicWall::SetIsGateZ,
       &DynamicWall::GetLocationIDMinusZAxis, &DynamicWall::GetLocationIDPlusZAxis}};
  for (const Direction& direction : directions)
    for (const auto& wall : m_Walls) {
      if (!(wall.Get()->*direction.isDirty)()) continue;
      std::deque<DynamicWall*> run{wall.Get()};
      while (DynamicWall* before = GetWall((run.front()->*direction.before)())) run.push_front(before);
      while (DynamicWall* after = GetWall((run.back()->*direction.after)())) run.push_back(after);
      const int first = firstGate(int(run.size()));
      for (int i = 0; i < int(run.size()); i++) {
        (run[size_t(i)]->*direction.setDirty)(false);
        (run[size_t(i)]->*direction.setGate)(i == first || (i >= 1 && i % 5 == 0));
      }
    }
}
