/*
 * Keeps a table of named clips and moves the object's descendants through the one that plays. Play
 * only notes the name and resets the times. The next OnLateStep matches the bones to the clip, and
 * each late step while it plays poses them at the current time and then advances it. Poses are
 * built from the rest positions recorded when the bones were first collected.
 */
#include "engine/animation/AnimationClips.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/drawing/meshes/ModelMesh.h"

constexpr float kCrossFade = .15f;  // seconds from one clip's pose to the next one's

void AnimationClips::ReadSource(const SourceLine& line) {
  if (const std::string* path = line.Find("clips")) {
    const auto clips = loadAnimationClips(*path);
    if (!clips) throw SourceError(line, "there are no clips \"" + *path + "\"");
    for (auto& clip : *clips) AddClip(clip, clip->GetName());
  }
  if (const std::string* name = line.Find("play"); name && !Play(*name))
    throw SourceError(line, "there is no clip \"" + *name + "\"");
}

void AnimationClips::AddClip(std::shared_ptr<const AnimationClip> clip, const std::string& name) {
  // Read before the move below, which leaves the pointer empty.
  const bool isLooping = clip->IsLooping();
  m_states[name] = {std::move(clip), 1, isLooping};
}

const AnimationClip* AnimationClips::GetClip(std::string_view name) const {
  const auto state = m_states.find(name);
  return state == m_states.end() ? nullptr : state->second.clip.get();
}

void AnimationClips::SetSpeed(std::string_view name, float speed) {
  if (const auto state = m_states.find(name); state != m_states.end()) state->second.speed = speed;
}

float AnimationClips::GetSpeed(std::string_view name) const {
  const auto state = m_states.find(name);
  return state == m_states.end() ? 1 : state->second.speed;
}

void AnimationClips::SetLooping(std::string_view name, bool looping) {
  if (const auto state = m_states.find(name); state != m_states.end()) state->second.looping = looping;
}

// ---- playing ----

bool AnimationClips::Play(std::string_view name) {
  if (!HasClip(name)) return false;
  m_playing = name;
  m_time = 0;
  m_fadeTime = 0;
  // Leaves the matching to the next late step, so the fade starts from wherever the bones are
  // then.
  m_hasBegun = false;
  return true;
}

void AnimationClips::Stop() { m_playing.clear(); }

void AnimationClips::OnLateStep() {
  if (!IsPlaying()) return;
  const State& state = m_states.at(m_playing);
  if (!m_hasBegun) BeginClip(*state.clip);
  Pose(*state.clip);
  Advance(state);
}

void AnimationClips::BeginClip(const AnimationClip& clip) {
  m_hasBegun = true;
  // Collected once, so descendants attached after that are not animated.
  if (m_bones.empty()) FindBones(GetObject());
  const auto &names = clip.GetBones(), &shown = clip.GetShown();
  for (Bone& bone : m_bones) {
    if (!bone.object) continue;
    const std::string& name = bone.object->GetName();
    const auto track = std::find(names.begin(), names.end(), name);
    bone.track = track == names.end() ? -1 : int(track - names.begin());
    bone.isShown = std::find(shown.begin(), shown.end(), name) != shown.end();
    bone.fromPosition = bone.object->GetLocalPosition();
    bone.fromRotation = bone.object->GetLocalRotation();
  }
}

void AnimationClips::FindBones(SceneObject& object) {
  for (SceneObject* child : object.GetChildren()) {
    const Vector3 position = child->GetLocalPosition();
    // The position found here stays the rest position for good, so nothing may have moved the bone
    // before the first clip begins.
    m_bones.push_back({child, position, isPropBone(child->GetName()), false, position, child->GetLocalRotation()});
    FindBones(*child);
  }
}

void AnimationClips::Advance(const State& state) {
  // The clip's speed does not alter the length of the cross-fade.
  m_time += Clock::GetDelta() * state.speed;
  m_fadeTime += Clock::GetDelta();
  const float length = state.clip->GetLength();
  if (m_time < length) return;
  // The remainder keeps the overshoot: at 2.05 s, a clip of 2 s goes on from 0.05 s.
  if (state.looping)
    m_time = std::fmod(m_time, length);
  else
    Stop();
}

void AnimationClips::Pose(const AnimationClip& clip) {
  // 0.06 s after the start this is 0.4, and from 1 on the fade is over.
  const float fade = m_fadeTime / kCrossFade;
  for (Bone& bone : m_bones) {
    SceneObject* const object = bone.object.Get();
    if (!object) continue;
    if (bone.isPropBone) object->SetLocalScale(Vector3(bone.isShown));
    const bool isMoved = bone.track >= 0;
    if (!isMoved && !bone.isMoved) continue;
    // A bone without a track stays marked while it fades back. The first step with a fade of 1 or
    // more clears the mark but still sets the exact rest pose below; after that the bone is left
    // alone.
    bone.isMoved = isMoved || fade < 1;
    const AnimationClip::Offset offset = isMoved ? clip.GetOffset(size_t(bone.track), m_time) : AnimationClip::Offset();
    const Vector3 position = bone.restPosition + offset.position;
    const Quaternion rotation = fromEuler(offset.angles);
    object->SetLocalPosition(fade < 1 ? lerp(bone.fromPosition, position, fade) : position);
    object->SetLocalRotation(fade < 1 ? slerp(bone.fromRotation, rotation, fade) : rotation);
  }
}
