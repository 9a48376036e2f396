/*
 * Runs the camp fire: particle effects chosen by wellbeing, short boosts when experience rises
 * fast, and an optional flame mesh. Wellbeing sets target values that the flame's height, variance
 * and sideways sway approach gradually. The mesh is recomputed in slices over several steps and
 * uploaded once a whole pass is done, with m_Dirty switching between the two.
 */
#include "presentation/effects/CampFireVFX.h"

#include <cmath>

#include "core/framework/MathUtils.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Resources.h"
#include "engine/input/Input.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/Scenes.h"
#include "engine/particles/ParticleSystem.h"
#include "world/CampFireDatabase.h"

constexpr size_t kPointsPerFrame = 250;
constexpr int64_t kSecondsBetweenPolls = 5;
constexpr float kFastGain = .1f;  // share of a level's experience between two polls

void CampFireVFX::Describe(ComponentFields<CampFireVFX>& fields) {
  fields.Add("m_MeshAnimEnabled", &CampFireVFX::m_MeshAnimEnabled)
      .Add("m_UseWellBeingData", &CampFireVFX::m_UseWellBeingData)
      .Add("m_Size", &CampFireVFX::m_Size)
      .Add("m_Height", &CampFireVFX::m_Height)
      .Add("m_Variance", &CampFireVFX::m_Variance)
      .Add("m_SideBySide", &CampFireVFX::m_SideBySide)
      .Add("m_BaseColour", &CampFireVFX::m_BaseColour)
      .Add("m_TopColour", &CampFireVFX::m_TopColour)
      .Add("m_EnableWind", &CampFireVFX::m_EnableWind)
      .Add("m_WindDir", &CampFireVFX::m_WindDir)
      .Add("m_WindScale", &CampFireVFX::m_WindScale);
}

void CampFireVFX::ReadSource(const SourceLine& line) {
  if (const std::string* path = line.Find("m_mat")) m_mat = Resources::LoadMaterial(*path);
}

void CampFireVFX::OnCreate() {
  if (s_CampFireVFX) Kiv::Debug::LogError("There should only be one CampFireVFX instance  ", GetObject().GetPath());
  s_CampFireVFX = this;
  // The mesh is built only here, so m_MeshAnimEnabled must have its value before this call.
  if (m_MeshAnimEnabled) MakeFlame();
}

void CampFireVFX::OnStep() {
  PollWellBeing();
  if (Input::WasKeyPressed("-")) TriggerSmallBoostVFX();
  if (Input::WasKeyPressed("=")) TriggerBoostVFX();
  PollExperience();
  if (!m_MeshAnimEnabled) return;
  // A step either uploads or moves points, not both. In between, the mesh shows the last complete
  // pass.
  if (m_Dirty)
    FillFlame();
  else
    AnimateFlame();
  Drawing::DrawMesh(m_Mesh, GetObject().GetLocalToWorld(), m_mat, GetObject().GetLayer());
}

// ---- wellbeing ----

void CampFireVFX::PollWellBeing() {
  const float wellBeing = StatsManager::Instance().GetWellBeing();
  if (const auto* level = CampFireDatabase::Instance().GetLevelData(wellBeing)) {
    m_DesiredHeight = level->m_FlamesHeight;
    m_DesiredVariance = level->m_FlamesVariance;
    m_DesiredSideBySide = level->m_FlamesSideBySide;
    // The effect is replaced only when the prefab changes. This happens even if the flame mesh is
    // disabled.
    if (level->m_ParticlePrefab != m_CurrentParticlePrefabID) ShowLevel(level->m_ParticlePrefab);
  }
  if (!m_MeshAnimEnabled || !m_UseWellBeingData) return;
  // Each step closes a share of the gap equal to the frame time: with .1 seconds, a height of 1
  // that should be 2 becomes 1.1.
  m_Height = lerp(m_Height, m_DesiredHeight, Clock::GetDelta());
  m_Variance = lerp(m_Variance, m_DesiredVariance, Clock::GetDelta());
  m_SideBySide = lerp(m_SideBySide, m_DesiredSideBySide, Clock::GetDelta());
}

// The old effect dies down by itself while the new one begins.
void CampFireVFX::ShowLevel(const std::string& particlePrefab) {
  // The name is stored even if the prefab cannot be instantiated, so a failure is not repeated on
  // each step.
  m_CurrentParticlePrefabID = particlePrefab;
  // At most two effects are held. The one that was already dying down goes now, and the current
  // one takes its place.
  if (m_PreviousParticleInstance) m_PreviousParticleInstance->Destroy();
  m_PreviousParticleInstance = m_CurrentParticleInstance;
  m_CurrentParticleInstance = Scenes::Instantiate(particlePrefab, &GetObject());
  // An empty name is allowed and means that the level has no effect.
  Kiv::Debug::Assert(m_CurrentParticleInstance || particlePrefab.empty(), "There is no effect ", particlePrefab);
  if (!m_PreviousParticleInstance) return;
  for (ParticleSystem* system : m_PreviousParticleInstance->GetComponentsInTree<ParticleSystem>())
    system->SetEmitting(false);
}

// ---- flaring up ----

void CampFireVFX::PollExperience() {
  if (!Economy::IsInstanced()) return;
  const Economy& economy = Economy::Instance();
  const int64_t now = PlayerProfile::Instance().GetGameTime();
  // The first poll only records a starting point, so experience gained earlier does not set off a
  // boost.
  if (m_LastPollXPTime > 0) {
    if (now - m_LastPollXPTime <= kSecondsBetweenPolls) return;
    const int level = economy.XpLevelTruncated();
    const int span = economy.GetXpForLevel(level + 1) - economy.GetXpForLevel(level);
    // In a level that spans 500 points, a gain of 51 since the last poll triggers a boost and a
    // gain of 50 does not.
    if (float(span) * kFastGain < float(economy.Xp() - m_LastPollXP)) TriggerBoostVFX();
  }
  m_LastPollXPTime = now;
  m_LastPollXP = economy.Xp();
}

void CampFireVFX::TriggerBoostVFX() { Boost("Prefabs/Effects/CampFire/VFX_CampFireParticlesBoost", m_BoostVFX); }
void CampFireVFX::TriggerSmallBoostVFX() { Boost("Prefabs/Effects/CampFire/VFX_ActionComplete", m_SmallBoost); }

void CampFireVFX::Boost(const char* path, Ref<SceneObject>& boost) {
  // The new effect is created first, so if that fails the old one goes on. Each kind of boost has
  // its own reference, so a large and a small one can burn together, while two of a kind replace
  // each other.
  SceneObject* next = Scenes::Instantiate(path, &GetObject());
  if (!next) return;
  if (boost) boost->Destroy();
  boost = next;
}

// ---- the flame mesh ----

void CampFireVFX::MakeFlame() {
  m_Mesh = Mesh::Create();
  const float step = m_Size.x / c_GridWidth;
  // With a step of 0 the loops below would not advance.
  if (step <= 0) return;
  // Centres the grid on the origin, from which the distances below are measured.
  const Vector3 offset(-m_Size.x / 2, 0, -m_Size.y / 2);
  for (float x = 0; x <= m_Size.x; x += step)
    for (float z = 0; z <= m_Size.y && m_CleanVerts.size() < c_MaxVerts; z += step)
      m_CleanVerts.push_back(Vector3(x, 0, z) + offset);
  // Brings the points to the fixed count that ResetColour uses, as each vertex needs a colour.
  m_CleanVerts.resize(c_MaxVerts, Vector3(0));
  for (const Vector3& point : m_CleanVerts) m_DistFromCentre.push_back(glm::length(point));
  m_Verts = m_Normals = m_CleanVerts;
  // The vertex rows are one longer than the stride that the indices use. The resulting skewed triangles lie outside the
  // flame, below the ground.
  for (uint32_t row = 0; row < c_GridWidth; row++)
    for (uint32_t column = 0; column < c_GridWidth; column++) {
      const uint32_t b = c_GridWidth * row + column;
      // Two triangles per cell. The offsets 22 and 23 are written out, so they must be kept in
      // step with c_GridWidth.
      m_Indices.insert(m_Indices.end(), {b + 1, b + 23, b, b + 23, b + 22, b});
    }
  ResetColour();
}

void CampFireVFX::ResetColour() {
  if (!m_MeshAnimEnabled) return;
  // The points are white with zero alpha until MovePoint gives them their colours.
  m_VColour.assign(c_MaxVerts, {1, 1, 1, 0});
  m_Dirty = true;
}

void CampFireVFX::FillFlame() {
  m_Mesh->Set(m_Verts, m_Indices, m_Normals, {}, m_VColour);
  m_Dirty = false;
}

void CampFireVFX::AnimateFlame() {
  const auto time = float(Clock::GetRealTime());
  // Continues where the last step stopped. With 600 points, three steps would move 250, 250 and
  // 100 of them, and the fourth would upload the result.
  for (size_t left = kPointsPerFrame; left > 0 && m_VertsProcessed < m_Verts.size(); left--)
    MovePoint(m_VertsProcessed++, time);
  if (m_VertsProcessed < m_Verts.size()) return;
  m_VertsProcessed = 0;
  m_Dirty = true;
}

// Spreads noise from 0 to 1 over -1 to 1, so that the flame sways both ways: .75 becomes .5.
float CampFireVFX::Perlin(float x, float y) { return (perlinNoise(x, y) - .5f) * 2; }

void CampFireVFX::MovePoint(size_t point, float time) {
  // Falls from 1 at the centre to 0 at the radius. With a width of 2 the radius is .9, and a point
  // .45 from the centre gets .5.
  const float radius = .45f * m_Size.x, inward = 1 - clamp01(m_DistFromCentre[point] / radius);
  const float rise = MathUtils::Easing::EaseInOut(inward, MathUtils::EasingType::Quadratic);
  Vector3& position = m_Verts[point];
  if (m_DistFromCentre[point] > radius) {
    // Points outside the flame are sunk below the ground, out of sight.
    position.y = -.25f;
  } else {
    // The time runs at a different rate for each point, so they do not sway in unison.
    const float own = float(point) / float(c_MaxVerts) * time;
    const float noise = perlinNoise(std::abs(std::sin(time + float(point))), time);
    // Starting from the clean position keeps the offsets of earlier passes from adding up.
    position =
        m_CleanVerts[point] + Vector3(inward * m_SideBySide * Perlin(own, time), rise * (m_Height + noise * m_Variance),
                                      inward * m_SideBySide * Perlin(own, -time));
  }
  // The rise is 0 at the radius and beyond, so the wind bends the middle while the rim stays in
  // place.
  if (m_EnableWind) position += m_WindDir * (m_WindScale * rise * perlinNoise(time, time));
  // The normal points away from the origin, the centre of the flame's base.
  m_Normals[point] = normalised(position);
  // The centre takes m_BaseColour and the rim m_TopColour.
  m_VColour[point] = lerp(m_TopColour, m_BaseColour, rise);
}
