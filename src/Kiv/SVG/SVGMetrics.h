#pragma once
#include "core/framework/PlatformUtils.h"

// Counters and timers of the interface for the developer statistics. Nothing else depends on them.
class SVGMetrics {
 public:
  static constexpr bool ENABLED = true;

  static inline int NodesTraversed = 0, NodesRendered = 0, QuadsRendered = 0, NodesClipped = 0;
  static inline int BoundsUpdated = 0, NodesTouched = 0, AnimationTraversals = 0, WorldMatrixCalculated = 0;
  static inline int FindCalls = 0, FindTraversals = 0;
  static inline double RenderTime = 0, AnimationTime = 0, MenuTime = 0, FindTime = 0, LoadTime = 0;  // seconds

  // Called at the start of each frame. The values of searches and loading keep accumulating.
  static void Reset() {
    NodesTraversed = NodesRendered = QuadsRendered = NodesClipped = 0;
    BoundsUpdated = NodesTouched = AnimationTraversals = WorldMatrixCalculated = 0;
    RenderTime = AnimationTime = MenuTime = 0;
  }

  static void BeginFindTimer() { m_FindStart = Now(); }
  static void BeginLoadTimer() { m_LoadStart = Now(); }
  static void BeginRenderTimer() { m_RenderStart = Now(); }
  static void BeginAnimationTimer() { m_AnimationStart = Now(); }
  static void BeginMenuTimer() { m_MenuStart = Now(); }
  static void EndFindTimer() { FindTime += Now() - m_FindStart; }
  static void EndLoadTimer() { LoadTime += Now() - m_LoadStart; }
  static void EndRenderTimer() { RenderTime += Now() - m_RenderStart; }
  static void EndAnimationTimer() { AnimationTime += Now() - m_AnimationStart; }
  static void EndMenuTimer() { MenuTime += Now() - m_MenuStart; }

 private:
  static double Now() { return PlatformUtils::GetDebugTime(); }
  static inline double m_FindStart = 0, m_LoadStart = 0, m_RenderStart = 0, m_AnimationStart = 0, m_MenuStart = 0;
};
