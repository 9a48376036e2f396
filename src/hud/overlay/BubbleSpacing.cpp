#include "hud/overlay/BubbleSpacing.h"

#include <algorithm>
#include <cmath>

namespace {

bool overlaps(const SVGEntity::Bounds& area, Vector2 centre, float radius) {
  return glm::distance(centre, glm::clamp(centre, area.tl, area.br)) < radius;
}

// Points that cover a circle evenly, from its centre outwards, in scene units.
std::vector<Vector2> makeSpiral() {
  constexpr float kSpacing = 16, kRadius = 720, kGoldenAngle = 2.39996f;
  std::vector<Vector2> offsets;
  for (float distance = 0; distance < kRadius; distance = kSpacing * std::sqrt(float(offsets.size()))) {
    const float angle = kGoldenAngle * float(offsets.size());
    offsets.push_back(distance * Vector2(std::cos(angle), std::sin(angle)));
  }
  return offsets;
}

}  // namespace

void Bubble::Measure(SVGEntity& root, SVGEntity& body) {
  const SVGEntity::Bounds bounds = body.GetBounds();
  m_HalfSize = (bounds.br - bounds.tl) / 2.f;
  m_Root = &root;
  m_Centre = (bounds.tl + bounds.br) / 2.f - Vector2(root.GetWorldPosition());
  m_Radius = std::min(m_HalfSize.x, m_HalfSize.y);
}

bool Bubble::Contains(Vector2 point) const {
  const float scale = m_Root->GetScale().x;
  const Vector2 offset = point - Vector2(m_Root->GetWorldPosition()) - m_Centre * scale;
  return glm::length(offset / (m_HalfSize * scale)) < 1;  // in the ellipse that touches all four edges
}

void Bubble::GlideTo(Vector2 offset) {
  if (!m_TargetOffset) m_Offset = offset;
  if (m_TargetOffset != offset) {
    m_OffsetBeforeGlide = m_Offset;
    m_GlideTime = 0;
  }
  m_TargetOffset = offset;
}

Vector2 Bubble::GetMoveSinceAiming() const {
  constexpr float kAimingTime = .4f;
  return m_GlideTime < kAimingTime ? m_Offset - m_OffsetBeforeGlide : Vector2(0);
}

void BubbleSpacing::Clear() {
  m_Areas.clear();
  m_Entries.clear();
}

void BubbleSpacing::Add(Bubble& bubble, bool isOwnerInView) {
  const float scale = std::min(1.f, bubble.m_Root->GetScale().x);  // a collected bubble swells, but pushes nothing away
  m_Entries.push_back({&bubble, Vector2(bubble.m_Root->GetPosition()) + bubble.m_Centre * scale,
                       bubble.m_Radius * scale, isOwnerInView, std::nullopt});
}

void BubbleSpacing::Arrange(const SVGEntity::Bounds& screen, float delta, Mode mode) {
  constexpr float kSearchInterval = .4f;  // seconds, since a search in every frame would be slow
  constexpr float kGlidePerSecond = 6;    // fraction of the distance
  m_Screen = screen;
  m_TimeToSearch = mode == eArrange ? m_TimeToSearch - delta : 0;
  const bool isSearching = mode == eArrange && m_TimeToSearch <= 0;
  if (isSearching) m_TimeToSearch = kSearchInterval;

  // The bubbles that stay come first, so that the others find positions between them.
  for (Entry& entry : m_Entries) {
    if (isSearching || !entry.bubble->m_TargetOffset) continue;
    const Vector2 position = KeepOnScreen(entry, entry.anchor + *entry.bubble->m_TargetOffset);
    const auto covers = [&](const auto& area) { return overlaps(area, position, entry.radius / 2); };
    if (mode != eHold || std::ranges::none_of(m_Areas, covers)) entry.position = position;
  }
  for (Entry& entry : m_Entries)
    if (!entry.position) {
      entry.position = FindPosition(entry);
      entry.bubble->GlideTo(*entry.position - entry.anchor);
    }
  for (const Entry& entry : m_Entries) {
    Bubble& bubble = *entry.bubble;
    bubble.m_Offset = glm::mix(bubble.m_Offset, *entry.position - entry.anchor, std::min(1.f, kGlidePerSecond * delta));
    bubble.m_GlideTime += delta;
    bubble.m_Root->SetPosition(bubble.m_Root->GetPosition() + Vector4(bubble.m_Offset, 0, 0));
  }
}

Vector2 BubbleSpacing::KeepOnScreen(const Entry& entry, Vector2 position) const {
  if (!entry.isOwnerInView) return position;
  return glm::clamp(position, m_Screen.tl + entry.radius, m_Screen.br - entry.radius);
}

// A bubble only moves if that brings it much closer to its anchor, so that small changes do not make it restless.
Vector2 BubbleSpacing::FindPosition(const Entry& entry) const {
  static const std::vector<Vector2> spiral = makeSpiral();
  const Vector2 nearest = KeepOnScreen(entry, entry.anchor);
  const Vector2 current = KeepOnScreen(entry, entry.anchor + entry.bubble->m_TargetOffset.value_or(Vector2(0)));
  const bool canStay = entry.bubble->m_TargetOffset && IsFree(current, entry.radius);
  for (const Vector2 offset : spiral) {
    if (canStay && glm::length(offset) > glm::distance(nearest, current) / 2) break;
    const Vector2 position = nearest + offset;
    if (KeepOnScreen(entry, position) == position && IsFree(position, entry.radius)) return position;
  }
  return current;
}

bool BubbleSpacing::IsFree(Vector2 position, float radius) const {
  constexpr float kDistance = .85f;  // the rims of two bubbles may overlap a little
  const auto isBeside = [&](const Entry& other) {
    return !other.position || glm::distance(position, *other.position) > (radius + other.radius) * kDistance;
  };
  return std::ranges::all_of(m_Entries, isBeside) &&
         std::ranges::none_of(m_Areas, [&](const auto& area) { return overlaps(area, position, radius); });
}

bool BubbleSpacing::IsAvoided(const SVGEntity::Bounds& area) const {
  return std::ranges::any_of(m_Areas, [&](const auto& avoided) { return avoided.Overlaps(area); });
}

bool BubbleSpacing::IsUnderBubble(const SVGEntity::Bounds& area, const Bubble* except) const {
  const auto covers = [&](const Entry& entry) {
    return entry.bubble != except && overlaps(area, *entry.position, entry.radius);
  };
  return std::ranges::any_of(m_Entries, covers);
}
