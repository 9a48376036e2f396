#pragma once
#include <vector>

#include "Kiv/SVG/scene/SVGEntity.h"
#include "engine/base/Maths.h"

// The round part of an indicator, which should stay readable and easy to tap.
struct Bubble {
  void Measure(SVGEntity& root, SVGEntity& body);
  bool Contains(Vector2 point) const;
  bool Overlaps(const SVGEntity::Bounds& area) const;

  SVGEntity* m_Root = nullptr;
  Vector2 m_Centre{0};  // relative to the root, in scene units at scale 1
  float m_Radius = 0;
  void Reset();  // before the indicator is used for something else

  Vector2 m_Offset{0};        // how far the root is moved away from its anchor
  float m_Age = 0;            // seconds since Reset
  bool m_IsOnScreen = false;  // it has reached the screen and is kept there
};

// Moves overlapping bubbles apart, out from under the HUD and onto the screen. In each frame, call Clear, collect all
// visible bubbles with Add after their roots were placed at their anchors, and then call Separate.
class BubbleSpacing {
 public:
  // Of two overlapping bubbles, the one with the lower rank moves. With equal ranks, both move.
  enum Rank { eChatter, eCarriedLoad, eCollectable, eQuestBadge };

  void Clear();
  // The bubble is kept on the screen while `isOwnerInView`.
  void Add(Bubble& bubble, Rank rank, bool isOwnerInView);
  void Avoid(const std::vector<SVGEntity::Bounds>& areas);  // the areas that the HUD covers
  bool IsUnderHud(const SVGEntity::Bounds& area) const;
  void AvoidWithChatter(const SVGEntity::Bounds& area) { m_TimeBars.push_back(area); }
  // While the player taps, bubbles that can be collected keep their offsets, so that the next tap does not miss.
  void Separate(const SVGEntity::Bounds& screen, float delta, bool isPlayerTapping);

 private:
  struct Entry {
    Bubble* bubble;
    Rank rank;
    Vector2 anchor;  // of the bubble's centre
    float radius;
    bool isOwnerInView;
    bool isHeld = false;

    Vector2 GetPosition() const { return anchor + bubble->m_Offset; }
  };

  static void PushApart(const Entry& a, const Entry& b, float fraction);
  static void PushOff(const SVGEntity::Bounds& area, const Entry& entry, float fraction);
  static void PushAbove(const SVGEntity::Bounds& area, const Entry& entry, float fraction);
  static void KeepOnScreen(const SVGEntity::Bounds& screen, const Entry& entry, float fraction);

  std::vector<Entry> m_Entries;
  std::vector<SVGEntity::Bounds> m_CoveredAreas, m_TimeBars;
};
