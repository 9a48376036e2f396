#pragma once
#include <deque>

#include "Kiv/SVG/animation/SVGAnimationPlayer.h"

// Plays a queue of sequences, independently of other players of the same scene.
class SVGSubAnimationPlayer {
 public:
  SVGSubAnimationPlayer(SVGAnimationResource* resource, SVGGroup* hierarchy);

  // loopCount: 0 plays once, n stops at the start of loop n + 1, and a negative value loops until stopped. With
  // `hold`, a sequence keeps its last pose until another one is queued. The delay, in seconds, starts when the sequence
  // is first in the queue.
  template <class Sequence>
  void PlaySequence(const Sequence& sequence, int loopCount, float rate, bool hold, float delay) {
    Stop();
    QueueSequence(sequence, loopCount, rate, hold, delay);
  }
  void QueueSequence(std::string_view name, int loopCount, float rate, bool hold, float delay);
  void QueueSequence(int index, int loopCount, float rate, bool hold, float delay);
  void QueueSequence(const SVGAnimation* animation, int loopCount, float rate, bool hold, float delay);
  void ClearSequenceQueue();  // keeps the one that plays
  void Stop();                // also clears the queue
  void StopLooping();         // plays the current sequence to its end

  void Animate(float delta);
  void UpdateHierarchy() { m_AnimationPlayer.UpdateHierarchy(); }

  bool Finished() const { return m_AnimInfo.empty(); }
  bool IsSequenceInQueue(std::string_view name) const;
  int GetQueueLength() const { return int(m_AnimInfo.size()); }
  const SVGAnimation* GetCurrentSequence() const { return m_AnimationPlayer.GetCurrentSequence(); }
  float GetSequenceLength() const { return m_AnimationPlayer.GetSequenceLength(); }
  float GetSequenceTime() const { return m_AnimationPlayer.GetSequenceTime(); }
  void SetTime(float time);
  // Sets the playback position from 0 to 1; it is 0 for a sequence without a length.
  void SetNormalizedAnimFrame(float share) { SetTime(clamp01(share) * GetSequenceLength()); }
  float GetNormalizedAnimFrame() const;
  void SetPlayRate(float rate);
  float GetPlayRate() const { return m_AnimationPlayer.GetPlayRate(); }
  void SetQuantized(bool quantized) { m_AnimationPlayer.SetQuantized(quantized); }
  bool GetQuantized() const { return m_AnimationPlayer.GetQuantized(); }
  bool IsLooping() const { return m_AnimationPlayer.Looping(); }
  int LoopCount() const { return m_AnimationPlayer.LoopCount(); }
  SVGAnimationPlayer& GetSVGAnimationPlayer() { return m_AnimationPlayer; }

 private:
  struct AnimationQueueInfo {
    const SVGAnimation* anim;
    int loopCount;
    float rate, delay;
    bool hold;
  };
  void Begin(AnimationQueueInfo& current, float delta);
  bool IsOver(const AnimationQueueInfo& current);

  SVGAnimationPlayer m_AnimationPlayer;
  std::deque<AnimationQueueInfo> m_AnimInfo;  // the first one is playing
};
