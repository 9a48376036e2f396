/*
 * Feeds queued sequences, one after another, to a player of its own. Each Animate call starts the
 * front entry if the player is idle and the delay has run out, then advances the player, then
 * drops the entry if it is over. The next entry therefore starts on a later call. Poses reach the
 * scene only through UpdateHierarchy.
 */
#include "Kiv/SVG/animation/SVGSubAnimationPlayer.h"

#include <algorithm>

#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "core/framework/debug/Debug.h"

SVGSubAnimationPlayer::SVGSubAnimationPlayer(SVGAnimationResource* resource, SVGGroup* hierarchy) {
  m_AnimationPlayer.SetAnimationResource(resource);
  // This does not bind the entities, so their ids must come from a binding made elsewhere.
  m_AnimationPlayer.SetHierarchy(hierarchy);
}

void SVGSubAnimationPlayer::QueueSequence(std::string_view name, int loopCount, float rate, bool hold, float delay) {
  const SVGAnimationResource* resource = m_AnimationPlayer.GetAnimationResource();
  const SVGAnimation* sequence = resource ? resource->FindSequence(name) : nullptr;
  Kiv::Debug::Assert(sequence, "There is no sequence ", name);
  QueueSequence(sequence, loopCount, rate, hold, delay);
}

void SVGSubAnimationPlayer::QueueSequence(int index, int loopCount, float rate, bool hold, float delay) {
  const SVGAnimationResource* resource = m_AnimationPlayer.GetAnimationResource();
  // An index out of range still queues an entry, with a null sequence.
  QueueSequence(resource ? resource->GetSequence(index) : nullptr, loopCount, rate, hold, delay);
}

void SVGSubAnimationPlayer::QueueSequence(const SVGAnimation* animation, int loopCount, float rate, bool hold,
                                          float delay) {
  m_AnimInfo.push_back({animation, loopCount, rate, delay, hold});
}

void SVGSubAnimationPlayer::ClearSequenceQueue() {
  // The front entry stays even if it is still waiting for its delay.
  if (m_AnimInfo.size() > 1) m_AnimInfo.erase(m_AnimInfo.begin() + 1, m_AnimInfo.end());
}

void SVGSubAnimationPlayer::Stop() {
  m_AnimationPlayer.Stop();
  m_AnimInfo.clear();
}

void SVGSubAnimationPlayer::StopLooping() {
  // Without this, an entry with another count would stay in the queue after its end, and Animate
  // would begin it again.
  if (!m_AnimInfo.empty()) m_AnimInfo.front().loopCount = 0;
  m_AnimationPlayer.Looping(false);
}

void SVGSubAnimationPlayer::Animate(float delta) {
  if (!m_AnimationPlayer.IsPlaying() && !m_AnimInfo.empty()) Begin(m_AnimInfo.front(), delta);
  m_AnimationPlayer.Animate(delta);
  if (!m_AnimInfo.empty() && IsOver(m_AnimInfo.front())) m_AnimInfo.pop_front();
}

void SVGSubAnimationPlayer::Begin(AnimationQueueInfo& current, float delta) {
  // A delay of 0.5 with steps of 0.2 leaves 0.3, 0.1 and then -0.1, so playback starts on the
  // third call.
  current.delay -= delta;
  if (current.delay > 0) return;
  m_AnimationPlayer.PlaySequence(current.anim);
  // Follows PlaySequence, which selects the sequence whose length is used and rewinds it. Running
  // backwards has to start from the end.
  if (current.rate < 0) SetNormalizedAnimFrame(1);
  // Also needed to drop the loop count of the previous sequence, which IsOver would otherwise
  // compare.
  m_AnimationPlayer.Looping(current.loopCount != 0);
  m_AnimationPlayer.SetPlayRate(current.rate);
}

bool SVGSubAnimationPlayer::IsOver(const AnimationQueueInfo& current) {
  if (current.delay > 0) return false;
  if (m_AnimationPlayer.IsPlaying()) {
    if (current.loopCount <= 0 || LoopCount() < current.loopCount) return false;
    m_AnimationPlayer.Stop();
    return true;
  }
  if (current.hold && m_AnimInfo.size() == 1) {
    // Keeps the player going from the time it reached, so that Animate does not begin the sequence
    // again. Once another entry is queued, the size test fails and this one can go.
    m_AnimationPlayer.Hold();
    return false;
  }
  return current.loopCount == 0;
}

bool SVGSubAnimationPlayer::IsSequenceInQueue(std::string_view name) const {
  // Compares case exactly, unlike FindSequence, and includes the entry that is playing.
  return std::any_of(m_AnimInfo.begin(), m_AnimInfo.end(),
                     [&](const AnimationQueueInfo& info) { return info.anim && info.anim->GetName() == name; });
}

void SVGSubAnimationPlayer::SetTime(float time) {
  m_AnimationPlayer.SetSequenceTime(std::clamp(time, 0.f, GetSequenceLength()));
}

float SVGSubAnimationPlayer::GetNormalizedAnimFrame() const {
  return GetSequenceLength() > 0 ? GetSequenceTime() / GetSequenceLength() : 0;
}

void SVGSubAnimationPlayer::SetPlayRate(float rate) {
  // Stored in the entry as well, because Begin would otherwise overwrite the new rate when a
  // delayed sequence starts.
  if (!m_AnimInfo.empty()) m_AnimInfo.front().rate = rate;
  m_AnimationPlayer.SetPlayRate(rate);
}
