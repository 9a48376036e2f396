#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Kiv/SVG/animation/AnimState.h"
#include "Kiv/SVG/animation/SVGAnimation.h"

// Plays a sequence and evaluates the current pose of each track.
class Animator {
 public:
  explicit Animator(int numNodes = 0) { SetNumNodes(numNodes); }
  explicit Animator(const SVGAnimation* animation);  // leaves the length at 0, so that time never wraps

  const std::string& GetName() const { return m_Name; }
  void SetName(std::string_view name) { m_Name = name; }
  const SVGAnimation* GetAnimation() const { return m_pAnimation; }
  void SetAnimation(const SVGAnimation* animation);  // keeps the time; see Reset
  void Reset();                                      // rewinds and clears the loop count

  // ---- time, in seconds ----
  float GetTime() const { return m_Time; }
  float GetLength() const { return m_Length; }
  // Wraps at both ends and counts the loops; a sequence without a length accepts any time. The next Update evaluates
  // the poses.
  void SetTime(float time);
  void Update();
  void Advance(float delta);   // moves the time and updates
  float IncTime(float delta);  // the same; returns the new time
  // Advances only by whole frames of the sequence and carries the remainder over to the next call.
  void SetQuantized(bool quantized) { m_Quantized = quantized; }
  bool GetQuantized() const { return m_Quantized; }
  int GetLoopCount() const { return m_LoopCounter; }
  void ResetLoopCount() { m_LoopCounter = 0; }

  // ---- one state for each track ----
  int GetNumNodes() const { return int(m_Results.size()); }
  int NumNodes() const { return GetNumNodes(); }
  void SetNumNodes(int size) { m_Results.assign(size_t(size), {}); }  // resets all states
  const AnimState& GetState(int node) const { return m_Results[size_t(node)]; }

 private:
  void Evaluate(const AnimNode& node, AnimState& state) const;

  std::string m_Name;
  const SVGAnimation* m_pAnimation = nullptr;
  std::vector<AnimState> m_Results;
  float m_Time = 0, m_Length = 0;
  int m_LoopCounter = 0;
  bool m_Quantized = false;
  float m_Delta = 0;             // time left over from quantizing
  float m_FrameRate = 1 / 60.f;  // the duration of a frame in seconds
};
