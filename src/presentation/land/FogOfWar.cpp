/*
 * Fades patches of cloud in and out with the player's level. Patches enter a shared list in
 * OnCreate and leave it in OnDestroy, and IsClosed searches that list for one above or below a
 * given spot. In OnStep a patch picks a direction and a rate, Fade moves its opacity, and Show
 * passes a changed opacity on to the collider and renderer. The texture offset is one static value
 * that all drifting patches push along.
 */
#include "presentation/land/FogOfWar.h"

#include "economy/Economy.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/CameraController.h"

// Fade rates, in opacity per second.
constexpr float kFadeIn = .5f, kFadeOut = .1f, kCreditsFadeOut = 10, kTutorialFadeOut = 25;
// At the normal rate of .1 per second, opacity falls from 1 to .25 in 7.5 seconds, so taps get
// through during the last 2.5.
constexpr float kBlockingOpacity = .25f;  // fading clouds stop blocking taps below this opacity
constexpr float kHighestGround = 40;      // units

bool FogOfWar::s_TutorialHideFog = false;
Vector2 FogOfWar::m_offset{0};

static std::vector<FogOfWar*>& patches() {
  static std::vector<FogOfWar*> all;
  return all;
}

void FogOfWar::Describe(ComponentFields<FogOfWar>& fields) {
  fields.Add("m_UnlockXPLevel", &FogOfWar::m_UnlockXPLevel)
      .Add("m_MinXPLevel", &FogOfWar::m_MinXPLevel)
      .Add("m_ScrollSpeed", &FogOfWar::m_ScrollSpeed);
}

const std::vector<FogOfWar*>& FogOfWar::GetAll() { return patches(); }

// With m_UnlockXPLevel 5 and m_MinXPLevel 3, level 5 is open, level 4 is closed even while the
// collider is disabled, and level 2 is closed only until the fading cloud's collider goes off.
bool FogOfWar::IsClosed(float x, float z, int level) {
  Collider::Hit hit;
  for (const FogOfWar* patch : patches()) {
    const Collider* collider = patch->m_Collider.Get();
    // The land stays closed while the opening or the credits hide the clouds, which disables their colliders.
    const bool isLocked =
        collider && level < patch->m_UnlockXPLevel && (collider->IsActive() || level >= patch->m_MinXPLevel);
    if (isLocked && collider->IntersectsBelow(x, kHighestGround, z, hit)) return true;
  }
  return false;
}

void FogOfWar::OnCreate() {
  m_Collider = GetObject().GetComponent<Collider>();
  patches().push_back(this);
}

void FogOfWar::OnDestroy() { std::erase(patches(), this); }

void FogOfWar::OnStart() {
  m_Renderer = GetObject().GetComponent<Renderer>();
  const float x = Random::Range(-1.f, 1.f), y = Random::Range(-1.f, 1.f);
  m_ScrollDir = normalised(Vector2(x, y));
}

void FogOfWar::OnStep() {
  bool isWanted = true;
  if (Economy::IsInstanced()) {
    const int level = Economy::Instance().XpLevelTruncated();
    isWanted = level < m_UnlockXPLevel && level >= m_MinXPLevel;
  }
  const CameraController* camera = CameraController::GetInstance();
  if (s_TutorialHideFog) {
    Fade(false, kTutorialFadeOut);
  } else if (camera && camera->GetCreditsOverride()) {
    Fade(false, kCreditsFadeOut);
  } else {
    Fade(isWanted, isWanted ? kFadeIn : kFadeOut);
    if (isWanted) Drift();
  }
}

void FogOfWar::Fade(bool isWanted, float rate) {
  const float step = rate * Clock::GetDelta(), before = m_Interp;
  m_Interp = clamp01(m_Interp + (isWanted ? step : -step));
  // A patch resting at 0 or 1 skips Show, so its collider and material are left alone.
  if (m_Interp != before) Show(isWanted);
}

void FogOfWar::Show(bool isWanted) {
  const bool isVisible = m_Interp > 0;
  // Clouds that fade in block taps as soon as they are visible; the threshold applies only on the
  // way out.
  if (m_Collider) m_Collider->SetEnabled(isVisible && (isWanted || m_Interp > kBlockingOpacity));
  if (!m_Renderer) return;
  m_Renderer->SetEnabled(isVisible);
  Material* material = m_Renderer->GetOwnMaterial();
  if (isVisible && material) material->m_Colour = {1, 1, 1, m_Interp};
}

void FogOfWar::Drift() {
  m_offset += m_ScrollDir * (m_ScrollSpeed * Clock::GetDelta());
  for (int axis = 0; axis < 2; axis++) {
    // An offset of 1.02 becomes .02. A repeating texture looks the same after a whole turn, and
    // the number stays small.
    if (m_offset[axis] > 1) m_offset[axis] -= 1;
    if (m_offset[axis] < -1) m_offset[axis] += 1;
  }
  Material* material = m_Renderer ? m_Renderer->GetOwnMaterial() : nullptr;
  if (material) material->m_TextureOffset = m_offset;
}
