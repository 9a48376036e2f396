// Terrain heights, fog, placement checks, and the spawning and removal of buildings.
#include <algorithm>
#include <array>
#include <cmath>

#include "core/framework/config/GameCheats.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/ObjectDatabase.h"
#include "economy/TechTree.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/ground/Colliders.h"
#include "engine/objects/Scenes.h"
#include "presentation/camera/CameraController.h"
#include "presentation/land/FogOfWar.h"
#include "presentation/land/TerrainTier.h"
#include "world/Building.h"

static constexpr float kRayStart = 40;  // a height above everything on the island

// ---- ground ----

float GameWorld::GetTerrainHeight(float x, float z) const {
  Vector3 normal;
  return GetTerrainHeight(x, z, normal);
}

float GameWorld::GetTerrainHeight(float x, float z, Vector3& normal) const {
  Collider::Hit hit;
  const bool isLand = TerrainTier::FindGround(x, kRayStart, z, hit) && hit.point.y > -1;
  normal = isLand ? hit.normal : kUp;
  return isLand ? hit.point.y : -1;
}

Vector3 GameWorld::PutOnTerrain(Vector3 position) {
  if (const GameWorld* world = GetInstance()) position.y = world->GetTerrainHeight(position.x, position.z);
  return position;
}

bool GameWorld::CanTerrainLocationBeBuiltOn(float x, float z) const {
  Collider::Hit hit;
  const TerrainTier* tier = TerrainTier::FindGround(x, kRayStart, z, hit);
  return tier && hit.point.y > 0 && tier->m_CanBuildOn;
}

void GameWorld::SeaGenerationRayCast(float x, float z, bool& isShore, bool& blockSea) const {
  Collider::Hit hit;
  const bool isHit = RayCasts::Nearest({{x, kRayStart, z}, -kUp}, hit);
  const TerrainTier* tier = isHit ? hit.collider->GetObject().GetComponent<TerrainTier>() : nullptr;
  isShore = tier && tier->m_IsShore;
  blockSea = tier && tier->m_BlocksSea;
}

Vector3 GameWorld::GetTerrainPosUnderTouch(Vector2 touch) const {
  const CameraController* controller = CameraController::GetInstance();
  if (!controller || !controller->GetCamera()) return Vector3(0);
  const Ray ray = controller->ScreenPointToRay(touch);
  if (Collider::Hit hit; TerrainTier::FindGround(ray, hit)) return hit.point;
  return ray.direction.y == 0 ? ray.origin : ray.At(-ray.origin.y / ray.direction.y);
}

bool GameWorld::IsUnderFog(float x, float z) const {
  return FogOfWar::IsClosed(x, z, Economy::Instance().XpLevelTruncated());
}

// ---- placement checks ----

static std::array<Vector2, 4> cornersOf(Vector3 centre, Vector2 half) {
  return {{{centre.x + half.x, centre.z + half.y},
           {centre.x + half.x, centre.z - half.y},
           {centre.x - half.x, centre.z + half.y},
           {centre.x - half.x, centre.z - half.y}}};
}

// Fog covers whole cells of the building grid, so the middles of the corner cells tell whether any is covered.
bool GameWorld::IsUnderFog(const Building& building) const {
  return std::ranges::any_of(cornersOf(building.GetPosition(), (building.GetGridSize() - 1.f) / 2.f),
                             [this](Vector2 cell) { return IsUnderFog(cell.x, cell.y); });
}

GameWorld::CanPlaceBuildingResult GameWorld::CanPlaceBuilding(const Building* building) {
  if (!building) return eUnknown;
  // Buildings under fog cannot be selected, so the player could not use this one until the fog is gone.
  if (!building->CanBePlacedAnywhere() && IsUnderFog(*building)) return eOutOfBounds;
  return CanPlaceBuilding(building->GetPosition(), building->GetGridSize(), building, building->CanBePlacedAnywhere());
}

GameWorld::CanPlaceBuildingResult GameWorld::CanPlaceBuilding(Vector3 position, Vector2 gridSize,
                                                              const Building* ignore, bool ignoreTerrainChecks) {
  const Vector3 centre = Building::SnapToGrid(position, gridSize);
  const auto ground = ignoreTerrainChecks ? eCanPlace : CheckGround(centre, gridSize);
  if (ground != eCanPlace || GameCheats::CAN_BUILD_ANYWHERE) return ground;
  Building* blocking = FindBlockingBuilding(centre, gridSize, ignore, ignore && ignore->SupportsAutoSell());
  if (!blocking) return eCanPlace;
  if (ignore) blocking->SetPlotMarkerCollidedWithObject(true);  // the player is dragging `ignore` over it
  return eOccupiedSpace;
}

bool GameWorld::IsFreeForWildGrowth(Vector3 position) const {
  constexpr Vector2 kCell(1, 1);
  const Vector3 centre = Building::SnapToGrid(position, kCell);
  return CheckGround(centre, kCell) == eCanPlace && !FindBlockingBuilding(centre, kCell, nullptr, true);
}

GameWorld::CanPlaceBuildingResult GameWorld::CheckGround(Vector3 centre, Vector2 gridSize) const {
  constexpr float kFlat = 0.1f + 0.0001f;  // 0.1 itself still counts as flat, despite rounding errors
  const float height = GetTerrainHeight(centre.x, centre.z);
  const auto corners = cornersOf(centre, gridSize / 2.f);
  for (Vector2 corner : corners)
    if (std::abs(GetTerrainHeight(corner.x, corner.y) - height) > kFlat) return eGroundNotFlat;
  for (Vector2 corner : corners)
    if (!CanTerrainLocationBeBuiltOn(corner.x, corner.y)) return eOutOfBounds;
  return eCanPlace;
}

Building* GameWorld::FindBlockingBuilding(Vector3 centre, Vector2 gridSize, const Building* ignore,
                                          bool countAutoSell) const {
  for (const Ref<Building>& building : m_AllBuildings)
    if (building && building != ignore && building->CheckForGridCollision(centre, gridSize, countAutoSell))
      return building.Get();
  return nullptr;
}

// ---- spawning and removal ----

SceneObject* GameWorld::SpawnObject(const std::string& templateName, Vector3 position) {
  SceneObject* object = templateName.empty() ? nullptr : Scenes::Instantiate(templateName, &GetObject());
  if (object) object->SetPosition(position);
  return object;
}

Building* GameWorld::SpawnBuilding(const std::string& databaseId, Vector3 position) {
  const Json& entry = ObjectDatabase::Instance().GetBuildingData(databaseId);
  if (!entry.IsObject()) return nullptr;
  Vector3 snapped = Building::SnapToGrid(position, {entry["SizeX"].AsFloat(), entry["SizeZ"].AsFloat()});
  snapped.y = GetTerrainHeight(snapped.x, snapped.z);
  SceneObject* object = SpawnObject(entry["BuildingType"].AsText(), snapped);
  if (!object) return nullptr;
  Building* building = object->GetComponent<Building>();
  if (!building) {
    Kiv::Debug::LogError(" Buildings must contain a building component ");
    object->Destroy();
    return nullptr;
  }
  building->SetDatabaseObject(entry, databaseId);
  building->SetLevel(1);
  m_AllBuildings.push_back(building);
  m_WorldStatePollDirty = true;
  return building;
}

Building* GameWorld::LoadBuildingFromJSON(const Json& data) {
  if (data.IsMissing() || data.IsNull()) {
    Kiv::Debug::LogError("Attempt to load null building data");
    return nullptr;
  }
  const Json &x = SaveGameFormat::GetProperty(data, "XPos"), &z = SaveGameFormat::GetProperty(data, "ZPos"),
             &id = SaveGameFormat::GetProperty(data, "DatabaseID");
  if (x.IsMissing() || z.IsMissing() || id.IsMissing()) {
    Kiv::Debug::LogError("Incomplete data to load building");
    return nullptr;
  }
  constexpr float kFarthest = 10000;  // units; larger coordinates come from a damaged save
  const Vector3 position(x.AsFloat(), 0, z.AsFloat());
  if (!(glm::length(position) < kFarthest)) return nullptr;
  Building* building = SpawnBuilding(id.AsText(), position);
  if (building) building->DeSerialize(data);
  return building;
}

void GameWorld::RemoveBuilding(const Ref<Building>& removed) {
  const Ref<Building> building = removed;  // a copy, since the argument may refer to a list entry
  if (!building) return;
  if (building->GetBuildState() != Building::eBuildState_NotPlaced)
    TechTree::Instance().OnRemoveBuilding(building->GetDatabaseID());
  std::erase(m_AllBuildings, building);
  building->OnRemove();
  if (m_SelectedBuilding == building) CancelCurrentSelection();
  if (m_DraggingBuilding == building) m_DraggingBuilding = {};
  m_WorldStatePollDirty = true;
  building->GetObject().Destroy();
}
