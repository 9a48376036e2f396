#pragma once
#include "engine/base/Maths.h"
#include "hud/overlay/BubbleSpacing.h"

class OverlayView;
class SceneBinder;
class SVGImage;
class SVGText;

// The badge over the camp fire that shows how many of the active quests are complete. A tap selects the camp fire.
class CampFireNotification {
 public:
  CampFireNotification(const SceneBinder& scene, SVGEntity& root);

  void RequestRecount() { m_RefreshTimer = 0; }
  void Update(float delta);
  void Place(const OverlayView& view, BubbleSpacing& spacing);
  bool HandleTap(Vector2 point);

 private:
  SVGEntity& m_Root;
  SVGText& m_Label;
  SVGImage& m_Icon;
  Bubble m_Bubble;
  float m_RefreshTimer = 0;  // seconds until the next count
  bool m_Enabled = false;
  int m_CompletedCount = -1;
};
