/*
 * Registers the model's clips under the game's animation names, then plays them by name.
 * ReadSource must run before OnCreate, which gives the clips to the object's AnimationClips
 * component and indexes the remaps. Without that component nothing plays and each query reports a
 * finished animation.
 */
#include "presentation/characters/SkinnedCharacterAnimation.h"

#include <algorithm>
#include <cctype>

#include "engine/animation/AnimationClips.h"
#include "engine/base/Log.h"
#include "engine/objects/SceneObject.h"

void SkinnedCharacterAnimation::ReadSource(const SourceLine& line) {
  const std::string& path = line.Get("clips");
  const auto clips = loadAnimationClips(path);
  if (!clips) throw SourceError(line, "there are no clips \"" + path + "\"");
  for (auto& clip : *clips) {
    // A clip that moves 2 units per second gets the factor 1 / 2 = .5, so a speed of 4 plays it at
    // 4 * .5 = 2 times its normal rate.
    const auto id = AnimationMappings::FindAnimation(clip->GetName());
    const float pace = clip->GetGroundSpeed();
    m_Remaps.push_back({id, clip, pace > 0 ? 1 / pace : 1, clip->GetShown().empty()});
  }
}

// Converts a clip name such as "idle_special" to its enumerator name, Idle_Special.
static std::string getEnumeratorName(std::string name) {
  for (size_t i = 0; i < name.size(); i++)
    if (i == 0 || name[i - 1] == '_') name[i] = char(std::toupper(name[i]));
  return name;
}

void SkinnedCharacterAnimation::OnCreate() {
  m_Animation = GetObject().GetComponent<AnimationClips>();
  if (!m_Animation) return;
  for (const AnimationRemap& remap : m_Remaps) {
    if (remap.m_RemapID == AnimationMappings::Invalid) continue;
    const std::string name = AnimationMappings::GetAnimationName(remap.m_RemapID);
    // The map points into m_Remaps, so that vector must not grow from here on. Of two remaps for
    // one animation the first is kept.
    if (!m_RemapsByID.emplace(name, &remap).second)
      logError("ALREADY HAVE ANIMATION REMAP FOR " + getEnumeratorName(name) + "  " + GetObject().GetName());
    else
      m_Animation->AddClip(remap.m_SkinnedAnimationClip, name);
  }
}

void SkinnedCharacterAnimation::OnStep() {
  if (!m_CurrentClipName.empty() && IsAnimationFinished()) SetCurrentClip("");
}

void SkinnedCharacterAnimation::SetCurrentClip(std::string_view name) {
  // A playing clip need not have a remap; it then has a null remap and a sync speed of 1.
  m_CurrentClipName = name;
  const auto remap = m_RemapsByID.find(m_CurrentClipName);
  m_CurrentRemap = remap == m_RemapsByID.end() ? nullptr : remap->second;
}

void SkinnedCharacterAnimation::PlayAnimation(std::string_view name, bool allowInterruption) {
  if (!m_Animation) return;
  if (m_Animation->IsPlaying() && (!allowInterruption || name == m_CurrentClipName)) return;
  // If Play fails, the previous clip stays current.
  if (m_Animation->Play(name)) SetCurrentClip(name);
}

bool SkinnedCharacterAnimation::IsAnimationFinished() const { return !m_Animation || !m_Animation->IsPlaying(); }
bool SkinnedCharacterAnimation::HasAnimation(std::string_view name) const {
  return m_Animation && m_Animation->HasClip(name);
}

void SkinnedCharacterAnimation::SetSpeedModifier(float speed) {
  if (IsAnimationFinished()) return;
  // The clamp comes before the clip's factor, so the final speed may exceed 100.
  m_Animation->SetSpeed(m_CurrentClipName, std::clamp(speed, 0.f, 100.f) * GetSyncSpeed());
}

float SkinnedCharacterAnimation::GetSyncSpeed() const {
  return m_CurrentRemap && m_CurrentRemap->m_SyncSpeed > 0 ? m_CurrentRemap->m_SyncSpeed : 1;
}

float SkinnedCharacterAnimation::GetSpeedModifier() const {
  return IsAnimationFinished() ? 1 : m_Animation->GetSpeed(m_CurrentClipName);
}
