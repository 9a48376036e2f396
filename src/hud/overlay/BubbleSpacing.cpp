#include "hud/overlay/BubbleSpacing.h"

#include <algorithm>

#include "Kiv/SVG/scene/SVGEntity.h"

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

void BubbleSpacing::Add(Bubble& bubble, Rank rank) {
  const float scale = bubble.m_Root->GetScale().x;
  m_Entries.push_back(
      {&bubble, rank, Vector2(bubble.m_Root->GetPosition()) + bubble.m_Centre * scale, bubble.m_Radius * scale});
}

void BubbleSpacing::Separate(float delta) {
  constexpr float kReturnPerSecond = 1, kPushPerSecond = 10;  // fractions of the distance
  // In scene units. A bubble stays close to its building, and returns to its anchor when hardly anything is left.
  constexpr float kMaxOffset = 200, kMinOffset = .1f;
  for (const Entry& entry : m_Entries) entry.bubble->m_Offset *= std::max(0.f, 1 - kReturnPerSecond * delta);
  for (size_t i = 0; i < m_Entries.size(); i++)
    for (size_t j = i + 1; j < m_Entries.size(); j++)
      PushApart(m_Entries[i], m_Entries[j], std::min(1.f, kPushPerSecond * delta));

  for (const Entry& entry : m_Entries) {
    Bubble& bubble = *entry.bubble;
    const float distance = glm::length(bubble.m_Offset);
    if (distance > kMaxOffset) bubble.m_Offset *= kMaxOffset / distance;
    if (distance < kMinOffset)
      bubble.m_Offset = Vector2(0);
    else
      bubble.m_Root->SetPosition(bubble.m_Root->GetPosition() + Vector4(bubble.m_Offset, 0, 0));
  }
  m_Entries.clear();
}

void BubbleSpacing::PushApart(const Entry& a, const Entry& b, float fraction) {
  const Vector2 fromAToB = b.anchor + b.bubble->m_Offset - a.anchor - a.bubble->m_Offset;
  const float distance = glm::length(fromAToB), overlap = a.radius + b.radius - distance;
  if (overlap <= 0) return;
  const Vector2 push = (distance > 0 ? fromAToB / distance : Vector2(1, 0)) * overlap * fraction;
  const float shareOfA = a.rank == b.rank ? .5f : a.rank < b.rank ? 1.f : 0.f;
  a.bubble->m_Offset -= push * shareOfA;
  b.bubble->m_Offset += push * (1 - shareOfA);
}
