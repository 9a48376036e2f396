#pragma once
#include <optional>
#include <vector>

#include "Kiv/SVG/scene/SVGEntity.h"
#include "engine/base/Maths.h"

// The round part of an indicator, which should stay readable and easy to tap.
struct Bubble {
  void Measure(SVGEntity& root, SVGEntity& body);
  bool Contains(Vector2 point) const;       // also in the tip, but not in the transparent corners
  void Reset() { m_TargetOffset.reset(); }  // before the indicator is used for something else
  void GlideTo(Vector2 offset);
  // How far it has moved since a player who taps now took aim. Zero unless it has just begun to glide.
  Vector2 GetMoveSinceAiming() const;

  SVGEntity* m_Root = nullptr;
  Vector2 m_Centre{0};  // relative to the root, in scene units at scale 1
  float m_Radius = 0;
  Vector2 m_HalfSize{0};  // of the body with its tip

  Vector2 m_Offset{0};                    // of the root from its anchor
  std::optional<Vector2> m_TargetOffset;  // where m_Offset glides to; none until the first frame
  Vector2 m_OffsetBeforeGlide{0};
  float m_GlideTime = 0;  // seconds since it began
};

// Keeps the bubbles over the island apart: each one takes the free position that is nearest to its anchor.
//
// In each frame, call Clear, add everything that shows, and then call Arrange.
class BubbleSpacing {
 public:
  enum Mode {
    eArrange,
    eHold,        // the player is tapping, so bubbles stay unless something has covered them
    eFollowView,  // the view moves, and bubbles keep their offsets from their anchors
  };

  void Clear();
  std::vector<SVGEntity::Bounds>& GetAvoidedAreas() { return m_Areas; }  // add those that no bubble may cover
  // Expects the root at its anchor. Add the most important bubbles first, since they choose their positions first. A
  // bubble is kept on the screen while its owner is in view.
  void Add(Bubble& bubble, bool isOwnerInView);
  void Arrange(const SVGEntity::Bounds& screen, float delta, Mode mode);

  bool IsAvoided(const SVGEntity::Bounds& area) const;
  bool IsUnderBubble(const SVGEntity::Bounds& area, const Bubble* except = nullptr) const;

 private:
  struct Entry {
    Bubble* bubble;
    Vector2 anchor;  // of the bubble's centre
    float radius;
    bool isOwnerInView;
    std::optional<Vector2> position;  // of the bubble's centre; none until it is chosen in this frame
  };

  Vector2 KeepOnScreen(const Entry& entry, Vector2 position) const;
  Vector2 FindPosition(const Entry& entry) const;
  bool IsFree(Vector2 position, float radius) const;

  SVGEntity::Bounds m_Screen;
  std::vector<SVGEntity::Bounds> m_Areas;
  std::vector<Entry> m_Entries;
  float m_TimeToSearch = 0;  // seconds until all bubbles may look for better positions
};
