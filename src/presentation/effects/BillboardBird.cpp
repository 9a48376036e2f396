/*
 * Moves a bird in a random horizontal direction at a fixed height and shows it through the
 * billboard of its base class. Each step moves the object first and lets the base copy the
 * position to the billboard last.
 */
#include "presentation/effects/BillboardBird.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/objects/ComponentTypes.h"
#include "presentation/camera/CameraController.h"

constexpr float kHeight = 9;       // over the sea
constexpr float kGrowthSpeed = 5;  // scale per second, up to full size
constexpr float kOffScreenTime = 2;

void BillboardBird::Describe(ComponentFields<BillboardBird>& fields) {
  fields.Include<BillboardObject>().Add("m_Speed", &BillboardBird::m_Speed);
}

void BillboardBird::OnStart() {
  m_CameraFacing = false;
  m_Bearing = Random::Range(0.f, 360.f);
  m_Direction = rotate(fromEuler(0, m_Bearing, 0), kRight);
  m_Scale = 0;
  // The base's OnStart is not called, so the timer is set here. Equal limits make the random pause
  // a fixed .1 second.
  m_RespawnMinDelay = m_RespawnMaxDelay = m_SpawnTimer = .1f;
  Fly();
  Vector3 position = GetObject().GetPosition();
  position.y = kHeight;
  GetObject().SetPosition(position);
}

void BillboardBird::OnStep() {
  Fly();
  if (m_Scale < 1) m_Scale += kGrowthSpeed * Clock::GetDelta();
  // The inherited OnDestroy takes the billboard out of the manager.
  if (HasLeft()) return GetObject().Destroy();
  if (m_Billboard) {
    // This is the half size, so a scale of 1 shows a bird 2 units wide.
    m_Billboard->m_size = Vector2(m_Scale);
    m_Billboard->m_UseOrientationQuat = true;  // horizontal, facing its direction of flight
    m_Billboard->m_OrientationQuat = fromEuler(-90, m_Bearing, 0);
  }
  BillboardObject::OnStep();
}

void BillboardBird::Fly() {
  GetObject().SetPosition(GetObject().GetPosition() + m_Direction * (m_Speed * Clock::GetDelta()));
}

bool BillboardBird::HasLeft() {
  const CameraController* controller = CameraController::GetInstance();
  const Camera* camera = controller ? controller->GetCamera() : nullptr;
  // Without a camera the bird counts as off-screen, so it still disappears in the end.
  const Vector3 seen = camera ? camera->WorldToViewport(GetObject().GetPosition()) : Vector3(-1);
  if (seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1)
    m_DespawnTimer = kOffScreenTime;
  else
    m_DespawnTimer -= Clock::GetDelta();
  return m_DespawnTimer < 0;
}
