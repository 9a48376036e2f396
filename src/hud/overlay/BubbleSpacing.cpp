#include "hud/overlay/BubbleSpacing.h"

#include <algorithm>
#include <cmath>

void Bubble::Measure(SVGEntity& root, SVGEntity& body) {
  const SVGEntity::Bounds bounds = body.GetBounds();
  const Vector2 size = bounds.br - bounds.tl;
  m_Root = &root;
  m_Centre = (bounds.tl + bounds.br) / 2.f - Vector2(root.GetWorldPosition());
  m_Radius = std::min(size.x, size.y) / 2;
}

bool Bubble::Contains(Vector2 point) const {
  const float scale = m_Root->GetScale().x;
  return glm::distance(point, Vector2(m_Root->GetWorldPosition()) + m_Centre * scale) < m_Radius * scale;
}

bool Bubble::Overlaps(const SVGEntity::Bounds& area) const {
  const float scale = m_Root->GetScale().x;
  const Vector2 centre = Vector2(m_Root->GetWorldPosition()) + m_Centre * scale;
  return glm::distance(centre, glm::clamp(centre, area.tl, area.br)) < m_Radius * scale;
}

void Bubble::Reset() {
  m_Offset = Vector2(0);
  m_Age = 0;
  m_IsOnScreen = false;
}

void BubbleSpacing::Clear() {
  m_Entries.clear();
  m_CoveredAreas.clear();
  m_TimeBars.clear();
}

void BubbleSpacing::Add(Bubble& bubble, Rank rank, bool isOwnerInView) {
  const float scale = bubble.m_Root->GetScale().x;
  m_Entries.push_back({&bubble, rank, Vector2(bubble.m_Root->GetPosition()) + bubble.m_Centre * scale,
                       bubble.m_Radius * scale, isOwnerInView});
}

void BubbleSpacing::Avoid(const std::vector<SVGEntity::Bounds>& areas) {
  m_CoveredAreas.insert(m_CoveredAreas.end(), areas.begin(), areas.end());
}

void BubbleSpacing::Separate(const SVGEntity::Bounds& screen, float delta, bool isPlayerTapping) {
  constexpr float kReturnPerSecond = 1, kPushPerSecond = 10;  // fractions of the distance
  constexpr float kSettled = .5f;                             // seconds; a new bubble may still find its position
  // In scene units. A bubble stays close to its building, and returns to its anchor when hardly anything is left.
  constexpr float kMaxOffset = 260, kMinOffset = .1f;
  const float fraction = std::min(1.f, kPushPerSecond * delta);
  for (Entry& entry : m_Entries) {
    entry.bubble->m_Age += delta;
    entry.isHeld = isPlayerTapping && entry.rank >= eCollectable && entry.bubble->m_Age > kSettled;
    if (!entry.isHeld) entry.bubble->m_Offset *= std::max(0.f, 1 - kReturnPerSecond * delta);
  }
  for (size_t i = 0; i < m_Entries.size(); i++)
    for (size_t j = i + 1; j < m_Entries.size(); j++) PushApart(m_Entries[i], m_Entries[j], fraction);
  for (const Entry& entry : m_Entries) {
    for (const SVGEntity::Bounds& area : m_CoveredAreas) PushOff(area, entry, fraction);
    if (entry.rank == eChatter)
      for (const SVGEntity::Bounds& bar : m_TimeBars) PushAbove(bar, entry, fraction);
  }

  for (const Entry& entry : m_Entries) {
    Bubble& bubble = *entry.bubble;
    const float distance = glm::length(bubble.m_Offset);
    if (distance < kMinOffset) bubble.m_Offset = Vector2(0);
    if (!entry.isHeld) {
      if (distance > kMaxOffset) bubble.m_Offset *= kMaxOffset / distance;
      KeepOnScreen(screen, entry, fraction);
    }
    if (bubble.m_Offset != Vector2(0))
      bubble.m_Root->SetPosition(bubble.m_Root->GetPosition() + Vector4(bubble.m_Offset, 0, 0));
  }
}

bool BubbleSpacing::IsUnderHud(const SVGEntity::Bounds& area) const {
  return std::ranges::any_of(m_CoveredAreas, [&](const auto& covered) { return covered.Overlaps(area); });
}

void BubbleSpacing::PushApart(const Entry& a, const Entry& b, float fraction) {
  if (a.isHeld && b.isHeld) return;
  const Vector2 fromAToB = b.GetPosition() - a.GetPosition();
  const float distance = glm::length(fromAToB), overlap = a.radius + b.radius - distance;
  if (overlap <= 0) return;
  const Vector2 push = (distance > 0 ? fromAToB / distance : Vector2(1, 0)) * overlap * fraction;
  float shareOfA = .5f;
  if (a.rank != b.rank) shareOfA = a.rank < b.rank ? 1 : 0;
  if (a.isHeld != b.isHeld) shareOfA = b.isHeld ? 1 : 0;
  a.bubble->m_Offset -= push * shareOfA;
  b.bubble->m_Offset += push * (1 - shareOfA);
}

// The HUD lies near the edges of the screen, so the bubble moves towards the centre, which is the scene's origin. It
// goes sideways or up and down, whichever is shorter. A bubble that is held only moves when its centre is covered, as
// by an alert that has just appeared.
void BubbleSpacing::PushOff(const SVGEntity::Bounds& area, const Entry& entry, float fraction) {
  const Vector2 position = entry.GetPosition();
  const float reach = entry.isHeld ? 0 : entry.radius;
  if (glm::distance(position, glm::clamp(position, area.tl, area.br)) > reach) return;
  const Vector2 middle = (area.tl + area.br) / 2.f;
  const Vector2 push((middle.x < 0 ? area.br.x + entry.radius : area.tl.x - entry.radius) - position.x,
                     (middle.y < 0 ? area.br.y + entry.radius : area.tl.y - entry.radius) - position.y);
  entry.bubble->m_Offset += fraction * (std::abs(push.x) < std::abs(push.y) ? Vector2(push.x, 0) : Vector2(0, push.y));
}

void BubbleSpacing::PushAbove(const SVGEntity::Bounds& area, const Entry& entry, float fraction) {
  const Vector2 position = entry.GetPosition();
  if (glm::distance(position, glm::clamp(position, area.tl, area.br)) < entry.radius)
    entry.bubble->m_Offset.y += fraction * (area.tl.y - entry.radius - position.y);
}

// A bubble that comes into view slides onto the screen. From then on no other bubble can push it out.
void BubbleSpacing::KeepOnScreen(const SVGEntity::Bounds& screen, const Entry& entry, float fraction) {
  Bubble& bubble = *entry.bubble;
  if (!entry.isOwnerInView) {
    bubble.m_IsOnScreen = false;
    return;
  }
  const Vector2 position = entry.GetPosition(),
                way = glm::clamp(position, screen.tl + entry.radius, screen.br - entry.radius) - position;
  bubble.m_Offset += bubble.m_IsOnScreen ? way : way * fraction;
  bubble.m_IsOnScreen |= glm::length(way) < 1;
}
