/*
 * Creates billboards for the manager on a timer and moves the latest one with its object or by a
 * velocity. The timer runs only while a manager exists, and Spawn relies on that check. The
 * manager drops a billboard that has run out, while this component keeps its pointer until the
 * next spawn.
 */
#include "presentation/effects/BillboardObject.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/ComponentTypes.h"

void BillboardObject::Describe(ComponentFields<BillboardObject>& fields) {
  fields.Add("m_CameraFacing", &BillboardObject::m_CameraFacing)
      .Add("m_CameraFacingYDirScale", &BillboardObject::m_CameraFacingYDirScale)
      .Add("m_Texture", &BillboardObject::m_Texture)
      .Add("m_SequenceLengthSeconds", &BillboardObject::m_SequenceLengthSeconds)
      .Add("m_NumFramesX", &BillboardObject::m_NumFramesX)
      .Add("m_NumFramesY", &BillboardObject::m_NumFramesY)
      .Add("m_LoopingEffect", &BillboardObject::m_LoopingEffect)
      .Add("m_Respawn", &BillboardObject::m_Respawn)
      .Add("m_RespawnMinDelay", &BillboardObject::m_RespawnMinDelay)
      .Add("m_RespawnMaxDelay", &BillboardObject::m_RespawnMaxDelay)
      .Add("m_ApplyVelocity", &BillboardObject::m_ApplyVelocity)
      .Add("m_Velocity", &BillboardObject::m_Velocity)
      .Add("m_AutoResize", &BillboardObject::m_AutoResize);
}

void BillboardObject::OnStart() { m_SpawnTimer = m_RespawnMinDelay; }

void BillboardObject::OnStep() {
  const float delta = Clock::GetDelta();
  if (m_WaitingToSpawn && BillboadManager::s_BillboadManager) {
    m_SpawnTimer -= delta;
    if (m_SpawnTimer <= 0) Spawn();
  }
  if (!m_Billboard) return;
  if (m_ApplyVelocity)
    m_Billboard->m_CentrePos += m_Velocity * delta;
  else
    m_Billboard->m_CentrePos = GetObject().GetPosition();
  if (!m_AutoResize) return;
  // The scale counts as the half size here, so a scale of 2 shows a billboard 4 units wide.
  m_Billboard->m_size = Vector2(GetObject().GetLocalScale());
  m_Billboard->GenerateVerts(m_Billboard->m_Orientation, 1);
}

void BillboardObject::Spawn() {
  m_WaitingToSpawn = !m_LoopingEffect && m_Respawn;
  // The pause runs from this spawn, not from the end of the flipbook.
  m_SpawnTimer = Random::Range(m_RespawnMinDelay, m_RespawnMaxDelay);
  // A looping billboard does not expire, so a second one would lie on top of it.
  if (m_Billboard && m_LoopingEffect) return;
  const SceneObject& object = GetObject();
  m_Billboard = std::make_shared<BillboadManager::Billboard>(
      object.GetPosition(), Vector2(object.GetLocalScale()), m_Texture, m_SequenceLengthSeconds, m_NumFramesX,
      m_NumFramesY, object.GetForward(), m_LoopingEffect, Colour());
  m_Billboard->m_AutoBillboard = m_CameraFacing;
  m_Billboard->m_yAxisDirectionScale = m_CameraFacingYDirScale;
  // Without this, a billboard that does not face the camera would keep the corners it was built
  // with.
  m_Billboard->m_CanMove = true;
  m_Billboard->m_Owner = &GetObject();
  BillboadManager::s_BillboadManager->AddBillboard(m_Billboard);
}

void BillboardObject::OnDestroy() {
  // Before the first spawn the pointer is null, which the manager does not find in its list.
  if (const auto& manager = BillboadManager::s_BillboadManager) manager->RemoveBillboard(m_Billboard);
}
