/*
 * Ages the registered billboards, rebuilds their quads and draws them as one mesh on each step.
 * Creators share ownership of the billboards and change their fields directly; the manager picks
 * the changes up on its next step. Nothing ages or is drawn until a texture page has loaded.
 */
#include "presentation/effects/BillboadManager.h"

#include <algorithm>

#include "Kiv/SVG/sprites/TexturePageLoader.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "presentation/camera/CameraController.h"

// ---- one billboard ----

BillboadManager::Billboard::Billboard(Vector3 centre, Vector2 size, std::string_view texture, float lifeTime,
                                      int numFramesX, int numFramesY, Vector3 orientation, bool looping, Colour colour)
    : m_Looping(looping),
      m_CentrePos(centre),
      m_Orientation(orientation),
      m_size(size * .5f),
      m_Colour(colour),
      m_uvRange(0),
      m_LifeTime(lifeTime),
      m_LifeSpan(lifeTime),
      m_NumFramesX(std::max(numFramesX, 1)),
      m_NumFramesY(std::max(numFramesY, 1)) {
  // The sprite is looked up only here, so the manager must exist and know the sprite by now;
  // otherwise the rectangle stays all 0.
  if (s_BillboadManager) m_uvRange = s_BillboadManager->GetUVRange(texture);
  GenerateVerts(orientation, 1);
  GenerateUVs();
}

bool BillboadManager::Billboard::Age(float delta) {
  m_LifeTime -= delta;
  GenerateUVs();
  // A billboard whose creator sets this to 0 reaches full size after 1 / 2.5 = .4 seconds. Only
  // FaceCamera applies it.
  if (m_SpawnScaleAnim < 1) m_SpawnScaleAnim = std::min(m_SpawnScaleAnim + 2.5f * delta, 1.f);
  if (m_LifeTime >= 0) return true;
  if (m_Looping) m_LifeTime = m_LifeSpan;
  return m_Looping;
}

void BillboadManager::Billboard::FaceCamera(Vector3 camera, float zoomRatio) {
  const Vector3 way = normalised(camera - m_CentrePos);
  const float zoomed = lerp(m_BillboardZoomScale.x, m_BillboardZoomScale.y, zoomRatio);
  // Shrinking y turns the facing direction towards the horizontal.
  GenerateVerts({way.x, way.y * m_yAxisDirectionScale, way.z}, m_SpawnScaleAnim * (m_AllowZoomScale ? zoomed : 1));
}

void BillboadManager::Billboard::GenerateVerts(Vector3 orientation, float scaleMod) {
  // The quaternion takes precedence even when the billboard should face the camera.
  const Quaternion rotation = m_UseOrientationQuat ? m_OrientationQuat : lookRotation(orientation);
  m_pos = QuadBatch::CornersOf(m_CentrePos, rotation, m_size * scaleMod);
}

void BillboadManager::Billboard::GenerateUVs() {
  const int frames = m_NumFramesX * m_NumFramesY;
  // With 4 by 2 frames over 2 seconds each frame lasts .25 seconds. After 1.3 seconds frame 5
  // shows: column 1, and row 2 - 1 - 1 = 0, counted from the bottom as V is.
  const float elapsed = std::min(m_LifeSpan - m_LifeTime, m_LifeSpan);
  int frame = m_LifeSpan > 0 ? int(elapsed / (m_LifeSpan / float(frames))) : 0;
  // At the end of a cycle the division gives one frame too many, which becomes the first frame of
  // the next loop.
  if (frame >= frames) frame = 0;
  const Vector2 size(m_uvRange.z / float(m_NumFramesX), m_uvRange.w / float(m_NumFramesY));
  const Vector2 cell(frame % m_NumFramesX, m_NumFramesY - 1 - frame / m_NumFramesX);
  m_uvs = QuadBatch::UvsOf(Vector4(Vector2(m_uvRange) + cell * size, size));
}

// ---- the manager ----

void BillboadManager::OnCreate() {
  if (s_BillboadManager) Kiv::Debug::LogError("There should only be one BillboadManager instance");
  s_BillboadManager = this;
  // The corners are in world space, so the object's own transform must not move them.
  GetObject().SetPosition(Vector3(0));
  GetObject().SetRotation(identityRotation());
  m_Mesh = Mesh::Create();
  m_Billboards.reserve(200);  // roughly the number of rain splashes
}

void BillboadManager::OnStart() { m_TexturePages = GetObject().GetComponent<TexturePageLoader>(); }

void BillboadManager::OnStep() {
  if (!m_TexturePages) return;
  if (!m_TexturePages->AreAnyTexturePagesLoaded()) return m_TexturePages->LoadTexturePages();
  UpdateBillboardMeshData();
  m_Batch.Fill(*m_Mesh);
  Drawing::DrawMesh(m_Mesh, GetObject().GetLocalToWorld(), m_TexturePages->GetFirstTexturePage()->m_Material,
                    GetObject().GetLayer());
}

void BillboadManager::UpdateBillboardMeshData() {
  const CameraController* controller = CameraController::GetInstance();
  // Without a camera the batch keeps its last quads and no billboard ages.
  if (!controller || !controller->GetCamera()) return;
  const Vector3 camera = controller->GetCamera()->GetObject().GetPosition();
  // The predicate also does the step's work on each billboard. One that neither faces the camera
  // nor can move keeps the corners it has.
  std::erase_if(m_Billboards, [&](const BillboardPtr& billboard) {
    const bool lives = billboard->Age(Clock::GetDelta());
    if (billboard->m_AutoBillboard)
      billboard->FaceCamera(camera, controller->GetZoomRatio());
    else if (billboard->m_CanMove)
      billboard->GenerateVerts(billboard->m_Orientation, 1);
    return !lives;
  });
  m_Batch.Clear();
  for (const BillboardPtr& billboard : m_Billboards)
    if (billboard->IsShown()) billboard->AddTo(m_Batch);
}

BillboadManager::BillboardPtr BillboadManager::AddBillboard(BillboardPtr billboard) {
  // The pointer must not be null, since each step dereferences it.
  m_Billboards.push_back(billboard);
  return billboard;
}

void BillboadManager::RemoveBillboard(const BillboardPtr& billboard) {
  // A billboard that has expired is no longer in the list, and removing it does nothing.
  const auto found = std::find(m_Billboards.begin(), m_Billboards.end(), billboard);
  if (found != m_Billboards.end()) m_Billboards.erase(found);
}

Vector4 BillboadManager::GetUVRange(std::string_view billboardTextureName) const {
  const auto mapping = m_TexturePages ? m_TexturePages->GetTextureMapping(billboardTextureName) : nullptr;
  return mapping ? mapping->m_UVRange : Vector4(0);
}
