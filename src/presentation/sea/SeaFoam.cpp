/*
 * Swings a length factor between about 0 and 1 at a random pace and applies it to the local x
 * scale.
 */
#include "presentation/sea/SeaFoam.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

void SeaFoam::Describe(ComponentFields<SeaFoam>& fields) { fields.Add("m_StartInterp", &SeaFoam::m_StartInterp); }

void SeaFoam::OnStart() {
  m_Interp = m_StartInterp;
  m_DefaultScale = GetObject().GetLocalScale();
  m_Direction = Random::Range(.9f, 1.1f);
}

void SeaFoam::OnStep() {
  m_Interp += m_Direction * Clock::GetDelta();
  GetObject().SetLocalScale({m_DefaultScale.x * m_Interp, m_DefaultScale.y, m_DefaultScale.z});
  // The sign test keeps the direction from flipping again while the factor is still past its
  // limit.
  if (m_Interp > 1 && m_Direction > 0) {
    m_Direction = -m_Direction;
  } else if (m_Interp < 0 && m_Direction < 0) {
    m_Direction = -m_Direction;
    // Turned while its length is near zero, so the jump does not show.
    GetObject().SetLocalRotation(GetObject().GetLocalRotation() * aboutAxis(kRight, Random::Range(0.f, 180.f)));
  }
}
