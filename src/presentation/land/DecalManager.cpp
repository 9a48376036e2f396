#include "presentation/land/DecalManager.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/SourceLines.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Renderer.h"
#include "world/WeatherManager.h"

constexpr int kMaxFailures = 1000;    // failed attempts before a kind is abandoned
constexpr int kTriesPerFrame = 1000;  // each samples up to five terrain heights
constexpr float kMinHeight = .5f;     // above the sea
constexpr int kFramesUntilReady = 3;

// ---- one decal ----

DecalManager::Decal::Decal(Vector3 centre, Vector2 size, std::string_view texture, Vector3 orientation, bool vertical)
    : m_CentrePos(centre), m_size(size * .5f), m_vertical(vertical) {
  const DecalManager* manager = GetInstance();
  m_uvs = QuadBatch::UvsOf(manager ? manager->GetUVRange(texture) : Vector4(0));
  GenerateVerts(orientation);
}

void DecalManager::Decal::GenerateVerts(Vector3 orientation) {
  const Quaternion turn = aboutAxis(m_vertical ? kUp : kForward, Random::Range(0.f, 360.f));
  m_pos = QuadBatch::CornersOf(m_CentrePos, lookRotation(orientation) * turn, m_size);
}

// ---- the frame ----

static Ref<DecalManager> s_DecalManager;

DecalManager* DecalManager::GetInstance() { return s_DecalManager.Get(); }

void DecalManager::ReadSource(const SourceLine& line) { m_land = LandFile::Load(line.Get("land")); }

void DecalManager::OnCreate() {
  if (s_DecalManager) Kiv::Debug::LogError("There should only be one DecalManager instance");
  s_DecalManager = this;
  GetObject().SetPosition(Vector3(0));
  GetObject().SetRotation(identityRotation());
  for (Renderer* renderer : GetObject().GetComponentsInTree<Renderer>()) renderer->SetEnabled(false);
}

void DecalManager::OnStart() { m_TexturePages = GetObject().GetComponent<TexturePageLoader>(); }

void DecalManager::OnStep() {
  if (!IsReady()) {
    m_DelayFrames = kFramesUntilReady;
    return;
  }
  if (m_DelayFrames > 0 && --m_DelayFrames == 0) m_Scattering = GenerateSeasonalDecals();
  if (m_Scattering.IsRunning()) return m_Scattering.Step();
  if (m_Dirty) UpdateDecalMeshData();
  if (m_Mesh)
    Drawing::DrawMesh(m_Mesh, GetObject().GetLocalToWorld(), m_TexturePages->GetFirstTexturePage()->m_Material,
                      GetObject().GetLayer());
}

// True when the world and the textures are loaded and the season has not changed since the last frame.
bool DecalManager::IsReady() {
  if (!GameWorld::GetInstance() || !m_TexturePages) return false;
  if (!m_TexturePages->AreAnyTexturePagesLoaded()) {
    m_TexturePages->LoadTexturePages();
    return false;
  }
  const WeatherManager::Season before = m_Season;
  m_Season = WeatherManager::Instance().GetCurrentSeason();
  return m_Season == before;
}

void DecalManager::UpdateDecalMeshData() {
  QuadBatch batch;
  for (const Decal& decal : m_Decals) batch.Add(decal.m_pos, decal.m_uvs);
  if (!m_Mesh) m_Mesh = Mesh::Create();
  batch.Fill(*m_Mesh);
  m_Dirty = false;
}

void DecalManager::AddDecal(const Decal& decal) {
  m_Decals.push_back(decal);
  m_Dirty = true;
}

void DecalManager::ClearDecals() {
  m_Decals.clear();
  m_Dirty = true;
}

Vector4 DecalManager::GetUVRange(std::string_view billboardTextureName) const {
  const auto mapping = m_TexturePages ? m_TexturePages->GetTextureMapping(billboardTextureName) : nullptr;
  return mapping ? mapping->m_UVRange : Vector4(0);
}

// ---- scattering ----

StepTask DecalManager::GenerateSeasonalDecals() {
  ClearDecals();
  co_await NextFrame();
  m_Season = WeatherManager::Instance().GetCurrentSeason();
  if (m_Season == WeatherManager::eUnknown) {
    logError("Cant generate decals for unknown season");
    co_return;
  }
  int tries = 0;
  for (const DecalDatabase::DecalData& kind : DecalDatabase::Instance().GetDecalData()) {
    const SceneObject* marker = kind.m_LocationID.empty() ? nullptr : GetObject().FindPath(kind.m_LocationID);
    if (!marker && !kind.m_LocationID.empty()) continue;
    for (int required = kind.GetCount(m_Season), left = kMaxFailures; required > 0 && left >= 0;) {
      const GameWorld* world = GameWorld::GetInstance();
      if (!world) co_return;
      if (TryPlace(kind, marker, *world))
        required--;
      else
        left--;
      if (++tries % kTriesPerFrame == 0) co_await NextFrame();
    }
  }
}

bool DecalManager::TryPlace(const DecalDatabase::DecalData& kind, const SceneObject* marker, const GameWorld& world) {
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  Vector3 position{Random::Range(settings.GetFloatSetting("DECAL_MIN_X"), settings.GetFloatSetting("DECAL_MAX_X")), 0,
                   Random::Range(settings.GetFloatSetting("DECAL_MIN_Z"), settings.GetFloatSetting("DECAL_MAX_Z"))};
  if (marker) {
    const Quaternion turn = fromEuler(0, Random::Range(0.f, 360.f), 0);
    // The square root gives a uniform distribution over the disc.
    const Vector3 offset = rotate(turn, kRight) * (.5f * std::sqrt(Random::Range(0.f, 1.f)));
    position = marker->GetPosition() + transformDirection(marker->GetLocalToWorld(), offset);
  }
  Vector3 normal;
  position.y = world.GetTerrainHeight(position.x, position.z, normal);
  if (position.y <= kMinHeight || IsPathOrStream(position)) return false;
  if (marker && std::abs(position.y - marker->GetPosition().y) > marker->GetLocalScale().y) return false;
  if (kind.m_SlopeThresh < DecalDatabase::kAnySlope && !IsLevel(kind, position, world)) return false;

  constexpr float kLift = .01f;  // over the ground
  const float lift = kind.m_Vertival ? kind.m_Size.y * .5f : kLift;
  Vector3 orientation = kind.m_AllignWithTerrain ? normal : kUp;
  if (kind.m_Vertival) orientation = kRight;
  AddDecal({position + kUp * lift, kind.m_Size, kind.m_Image, orientation, kind.m_Vertival});
  return true;
}

bool DecalManager::IsPathOrStream(Vector3 position) const {
  constexpr float kEdge = .45f;  // ground map threshold for paths and streams
  return m_land && std::max(m_land->map.At(GroundMap::ePath, position.x, position.z),
                            m_land->map.At(GroundMap::eStream, position.x, position.z)) > kEdge;
}

bool DecalManager::IsLevel(const DecalDatabase::DecalData& kind, Vector3 position, const GameWorld& world) {
  constexpr float kAside = .1f;
  const float half = kind.m_Size.x * .5f;
  for (const float x : {half, -half})
    for (const float z : {kAside, -kAside})
      if (std::abs(position.y - world.GetTerrainHeight(position.x + x, position.z + z)) > kind.m_SlopeThresh)
        return false;
  return true;
}
