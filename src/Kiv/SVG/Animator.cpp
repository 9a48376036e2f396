/*
 * Plays an animation by time and keeps one result for each of its nodes. Advance adds the elapsed
 * time and calls SetTime, which folds it into the length, counts rounds and evaluates every node.
 * SetAnimation evaluates nothing, so results are defaults until the next SetTime.
 */
#include "Kiv/SVG/Animator.h"

#include <cmath>

void Animator::SetAnimation(const SVGAnimation* animation) {
  m_pAnimation = animation;
  m_Results.assign(animation ? size_t(animation->NumNodes()) : 0, {});
  m_Length = animation ? animation->GetLength() : 0;
  m_FramePeriod = 1 / (animation ? animation->GetFrameRate() : 60);
}

void Animator::Reset() {
  m_LoopCounter = 0;
  SetTime(0);
}

void Animator::SetTime(float time) {
  m_Time = time;
  if (m_Length > 0 && (time < 0 || time > m_Length)) {
    // The end itself belongs to the round that it ends.
    const float rounds = time < 0 ? std::floor(time / m_Length) : std::ceil(time / m_Length) - 1;
    // With length 2, time 5 counts 2 rounds and leaves 1, 4 counts 1 and leaves 2, and -0.5 counts
    // 1 and leaves 1.5.
    m_Time = std::fmin(std::fmax(time - rounds * m_Length, 0.f), m_Length);
    m_LoopCounter += toInt(std::fabs(rounds));
  }
  Evaluate();
}

void Animator::Advance(float delta) {
  if (m_Quantized) {
    constexpr float kTolerance = 1e-4f;  // two thirds of a frame and a third are one
    const float waiting = m_Delta + delta;
    const float frames = std::trunc(waiting / m_FramePeriod + std::copysign(kTolerance, waiting));
    delta = frames * m_FramePeriod;
    m_Delta = waiting - delta;
  }
  SetTime(m_Time + delta);
}

void Animator::Evaluate() {
  for (size_t i = 0; i < m_Results.size(); i++) Evaluate(m_pAnimation->GetNode(int(i)), m_Time, m_Results[i]);
}

void Animator::Evaluate(const AnimNode& node, float time, AnimState& state) {
  const int last = node.NumKeys() - 1;
  if (last < 0) return;
  int& key = state.m_CurrentKeyFrame;
  // The search goes on from the last key, and starts over only when time went back before it.
  if (time < node.GetKey(key).Time) key = 0;
  while (key < last && time > node.GetKey(key + 1).Time) key++;
  const AnimKey& from = node.GetKey(key);
  const AnimKey& to = node.GetKey(key < last ? key + 1 : key);
  // Without this, keys with equal times would divide by zero and a time before the first key would
  // extrapolate.
  const bool isBetween = to.Time > from.Time && time > from.Time;
  state.m_Result = isBetween ? mix(from.Data, to.Data, (time - from.Time) / (to.Time - from.Time)) : from.Data;
}
