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
  Vector2 m_Offset{0};  // how far the root is moved away from its anchor
};

// Moves overlapping bubbles apart, and out from under the HUD. Collect all visible bubbles of a frame with Add, after
// their roots were placed at their anchors, and then call Separate.
class BubbleSpacing {
 public:
  // Of two overlapping bubbles, the one with the lower rank moves. With equal ranks, both move.
  enum Rank { eChatter, eCarriedLoad, eCollectable, eQuestBadge };

  void Add(Bubble& bubble, Rank rank);
  void Avoid(const std::vector<SVGEntity::Bounds>& areas);
  void Separate(float delta);

 private:
  struct Entry {
    Bubble* bubble;
    Rank rank;
    Vector2 anchor;  // of the bubble's centre
    float radius;
  };

  static void PushApart(const Entry& a, const Entry& b, float fraction);
  static void PushOff(const SVGEntity::Bounds& area, const Entry& entry, float fraction);

  std::vector<Entry> m_Entries;
  std::vector<SVGEntity::Bounds> m_CoveredAreas;
};
