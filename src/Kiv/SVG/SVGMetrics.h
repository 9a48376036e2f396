#pragma once
#include "core/framework/PlatformUtils.h"

// What the interface did in a frame, for the developer's statistics. Nothing depends on these numbers.
class SVGMetrics {
 public:
  static constexpr bool ENABLED = true;

  static inline int NodesTraversed = 0, NodesRendered = 0, QuadsRendered = 0, NodesClipped = 0;
  static inline int BoundsUpdated = 0, NodesTouched = 0, AnimationTraversals = 0, WorldMatrixCalculated = 0;
  static inline int FindCalls = 0, FindTraversals = 0;
  static inline double RenderTime = 0, AnimationTime = 0, MenuTime = 0, FindTime = 0, LoadTime = 0;  // seconds

  // At the start of a frame. Searches and loads go on counting for the whole run.
  static void Reset() {
    NodesTraversed = NodesRendered = QuadsRendered = NodesClipped = 0;
    BoundsUpdated = NodesTouched = AnimationTraversals = WorldMatrixCalculated = 0;
    RenderTime = AnimationTime = MenuTime = 0;
  }

  static void BeginFindTimer() { s_findStart = Now(); }
  static void BeginLoadTimer() { s_loadStart = Now(); }
  static void BeginRenderTimer() { s_renderStart = Now(); }
  static void BeginAnimationTimer() { s_animationStart = Now(); }
  static void BeginMenuTimer() { s_menuStart = Now(); }
  static void EndFindTimer() { FindTime += Now() - s_findStart; }
  static void EndLoadTimer() { LoadTime += Now() - s_loadStart; }
  static void EndRenderTimer() { RenderTime += Now() - s_renderStart; }
  static void EndAnimationTimer() { AnimationTime += Now() - s_animationStart; }
  static void EndMenuTimer() { MenuTime += Now() - s_menuStart; }

 private:
  static double Now() { return PlatformUtils::GetDebugTime(); }
  static inline double s_findStart = 0, s_loadStart = 0, s_renderStart = 0, s_animationStart = 0, s_menuStart = 0;
};
