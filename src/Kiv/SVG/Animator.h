#pragma once
#include <vector>

#include "Kiv/SVG/SVGAnimation.h"

// Runs through a sequence and tells how everything in it stands now.
class Animator {
 public:
  const SVGAnimation* GetAnimation() const { return m_pAnimation; }
  // The time stays; see Reset.
  void SetAnimation(const SVGAnimation* animation);
  void Reset();  // back to the start, and no round counted

  float GetTime() const { return m_Time; }
  float GetLength() const { return m_Length; }
  // Goes round at both ends and counts the rounds. A sequence without a length takes any time.
  void SetTime(float time);
  void Advance(float delta);
  // Moves only in whole frames of the sequence; what is left over waits for the next call.
  void SetQuantized(bool quantized) { m_Quantized = quantized; }
  bool GetQuantized() const { return m_Quantized; }

  int GetLoopCount() const { return m_LoopCounter; }
  void ResetLoopCount() { m_LoopCounter = 0; }

  // Of a track at this time.
  const SVGAnimationFrame& GetState(int track) const { return m_Results[size_t(track)].m_Result; }

 private:
  struct AnimState {
    SVGAnimationFrame m_Result;
    int m_CurrentKeyFrame = 0;  // where the next search begins
  };
  void Evaluate();
  static void Evaluate(const AnimNode& node, float time, AnimState& state);

  const SVGAnimation* m_pAnimation = nullptr;
  std::vector<AnimState> m_Results;
  float m_Time = 0, m_Length = 0;
  int m_LoopCounter = 0;
  bool m_Quantized = false;
  float m_Delta = 0;               // left over
  float m_FramePeriod = 1 / 60.f;  // seconds
};
