/*
 * Keeps a play time within the length of a sequence and works out the pose of each track at that
 * time. Advance moves the time, SetTime wraps it and counts the loops, and Update has Evaluate
 * write each pose into the track's state. SetAnimation discards all states, so there is no pose
 * until the next Update.
 */
#include "Kiv/SVG/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Kiv/SVG/animation/Interpolator.h"

Animator::Animator(const SVGAnimation* animation) {
  SetAnimation(animation);
  m_Length = 0;
}

void Animator::SetAnimation(const SVGAnimation* animation) {
  m_pAnimation = animation;
  SetNumNodes(animation ? animation->NumNodes() : 0);
  m_Length = animation ? animation->GetLength() : 0;
  m_FrameRate = 1 / (animation ? animation->GetFrameRate() : 60);
}

void Animator::Reset() {
  m_LoopCounter = 0;
  SetTime(0);
  Update();
}

void Animator::SetTime(float time) {
  m_Time = time;
  if (m_Length <= 0 || (time >= 0 && time <= m_Length)) return;
  // A time exactly at the end belongs to the loop that it ends.
  const float rounds = time < 0 ? std::floor(time / m_Length) : std::ceil(time / m_Length) - 1;
  m_Time = std::fmin(std::fmax(time - rounds * m_Length, 0.f), m_Length);
  // Added as double and capped, because converting a value too large for an int is undefined.
  m_LoopCounter = int(std::fmin(m_LoopCounter + std::fabs(double(rounds)), std::numeric_limits<int>::max()));
}

void Animator::Advance(float delta) {
  if (m_Quantized) {
    constexpr float kTolerance = 1e-4f;  // absorbs rounding, so that 2/3 + 1/3 of a frame counts as one
    const float waiting = m_Delta + delta;
    // With frames of .1 seconds, a delta of .25 moves two frames and leaves .05 waiting.
    // Truncation and the signed tolerance treat backward play alike.
    const float frames = std::trunc(waiting / m_FrameRate + std::copysign(kTolerance, waiting));
    delta = frames * m_FrameRate;
    m_Delta = waiting - delta;
  }
  SetTime(m_Time + delta);
  Update();
}

float Animator::IncTime(float delta) {
  Advance(delta);
  return m_Time;
}

void Animator::Update() {
  // SetNumNodes may have made the number of states differ from the number of tracks.
  const int tracks = m_pAnimation ? std::min(m_pAnimation->NumNodes(), NumNodes()) : 0;
  for (int i = 0; i < tracks; i++) Evaluate(m_pAnimation->GetNode(i), m_Results[size_t(i)]);
}

// The key search resumes where it last ended. Before its first key and after its last, a track holds that key.
void Animator::Evaluate(const AnimNode& node, AnimState& state) const {
  const int last = node.NumKeys() - 1;
  if (last < 0) return;
  int& key = state.m_CurrentKeyFrame;
  // After a loop or a jump back, the search has to begin again at the first key.
  if (key > last || m_Time < node.GetKey(key).Time) key = 0;
  while (key < last && m_Time > node.GetKey(key + 1).Time) key++;
  state.m_NextKeyFrame = std::min(key + 1, last);

  const AnimKey &from = node.GetKey(key), &to = node.GetKey(state.m_NextKeyFrame);
  // False on the last key, where both keys are the same, and for two keys at one time, so the
  // division never meets a zero.
  const bool isBetween = to.Time > from.Time && m_Time >= from.Time;
  state.m_CurrentTimeDelta = isBetween ? (m_Time - from.Time) / (to.Time - from.Time) : 0;
  if (isBetween)
    Interpolator::Interpolate(from.Data, to.Data, state.m_CurrentTimeDelta, state);
  else
    state.Output(from.Data);
}
