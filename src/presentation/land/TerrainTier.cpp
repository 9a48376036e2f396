/*
 * Finds the ground under a point or along a ray, and changes the terrain's materials with the
 * season. Tiers are in a shared list from OnCreate to OnDestroy, and both FindGround searches go
 * through all of it, skipping tiers without an active collider. OnStart remembers the original
 * material, which OnStep uses for seasons that have none of their own.
 */
#include "presentation/land/TerrainTier.h"

#include <algorithm>

#include "engine/base/SourceLines.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Resources.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"
#include "world/WeatherManager.h"

static std::vector<TerrainTier*>& tiers() {
  static std::vector<TerrainTier*> all;
  return all;
}

void TerrainTier::Describe(ComponentFields<TerrainTier>& fields) {
  fields.Add("m_CanBuildOn", &TerrainTier::m_CanBuildOn)
      .Add("m_IsShore", &TerrainTier::m_IsShore)
      .Add("m_BlocksSea", &TerrainTier::m_BlocksSea);
}

void TerrainTier::ReadSource(const SourceLine& line) {
  // A key that is absent leaves its material unset, and that season then shows the default.
  const auto read = [&](const char* key, std::shared_ptr<Material>& material) {
    if (const std::string* path = line.Find(key)) material = Resources::LoadMaterial(*path);
  };
  read("m_SpringMaterial", m_SpringMaterial);
  read("m_SummerMaterial", m_SummerMaterial);
  read("m_AutumnMaterial", m_AutumnMaterial);
  read("m_WinterMaterial", m_WinterMaterial);
}

void TerrainTier::OnCreate() {
  m_Collider = GetObject().GetComponent<Collider>();
  tiers().push_back(this);
}

void TerrainTier::OnDestroy() { std::erase(tiers(), this); }

// Returns the highest tier below the starting height, or null, in which case hit is left
// unchanged.
const TerrainTier* TerrainTier::FindGround(float x, float fromHeight, float z, Collider::Hit& hit) {
  const TerrainTier* highest = nullptr;
  for (const TerrainTier* tier : tiers()) {
    const Collider* collider = tier->m_Collider.Get();
    Collider::Hit found;
    if (!collider || !collider->IsActive() || !collider->IntersectsBelow(x, fromHeight, z, found)) continue;
    // On a shared edge, buildable ground wins.
    const bool isAsHigh = tier->m_CanBuildOn && found.point.y == hit.point.y;
    // If plain and buildable ground both lie at height 2, the buildable one wins in either order:
    // it replaces an equal height, while plain ground must be strictly higher. Between two
    // buildable tiers the later one wins.
    if (highest && found.point.y <= hit.point.y && !isAsHigh) continue;
    highest = tier;
    hit = found;
  }
  return highest;
}

const TerrainTier* TerrainTier::FindGround(const Ray& ray, Collider::Hit& hit) {
  const TerrainTier* nearest = nullptr;
  for (const TerrainTier* tier : tiers()) {
    const Collider* collider = tier->m_Collider.Get();
    Collider::Hit found;
    if (!collider || !collider->IsActive() || !collider->Intersects(ray, found)) continue;
    // At equal distance the tier that was created first stays.
    if (nearest && found.distance >= hit.distance) continue;
    nearest = tier;
    hit = found;
  }
  return nearest;
}

// ---- seasonal materials ----

void TerrainTier::OnStart() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  // Must be read before OnStep first replaces it, or the fallback would be a seasonal material.
  if (m_Renderer) m_DefaultMat = m_Renderer->GetSharedMaterial();
}

void TerrainTier::OnStep() {
  const WeatherManager::Season season = WeatherManager::Instance().GetCurrentSeason();
  // Materials are set only when the season changes.
  if (season == m_Season) return;
  m_Season = season;
  if (!m_Renderer) return;
  const auto& own = GetMaterial(season);
  const auto& material = own ? own : m_DefaultMat;
  // Treats a count of 0 as one slot, so the material is still set.
  for (size_t slot = 0; slot < std::max<size_t>(m_Renderer->GetMaterialCount(), 1); slot++)
    m_Renderer->SetSharedMaterial(material, slot);
}

// Returns a reference to a member, valid as long as the tier. It may hold null, which OnStep
// checks for.
const std::shared_ptr<Material>& TerrainTier::GetMaterial(WeatherManager::Season season) const {
  switch (season) {
    case WeatherManager::eSpring:
      return m_SpringMaterial;
    case WeatherManager::eSummer:
      return m_SummerMaterial;
    case WeatherManager::eAutumn:
      return m_AutumnMaterial;
    case WeatherManager::eWinter:
      return m_WinterMaterial;
    case WeatherManager::eUnknown:
      break;
  }
  return m_DefaultMat;
}
