/*
 * Gives scene entities their inherited colour and visibility, their rectangles in the scene, and
 * searching and copying. A change marks the cached colour or visibility of an entity and its
 * descendants dirty, and GetRenderColour and IsVisible work it out again when asked. Rectangles
 * are not cached here but computed from the world matrix on each call. Created and copied entities
 * go into the store of whichever entity is topmost at that moment.
 */
#include "Kiv/SVG/scene/SVGEntity.h"

#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/MathUtils.h"
#include "core/framework/debug/Debug.h"
#include "engine/drawing/Drawing.h"

namespace {

// Returns null for a group without an anchor and for other entities.
SVGEntity* anchorOf(const SVGEntity& entity) {
  // The tag has to be checked before the cast, which does no check of its own.
  if (entity.GetSVGEntityType() != SVGEntityType_Group) return nullptr;
  SVGEntity* anchor = static_cast<const SVGGroup&>(entity).GetAnchor();
  return anchor == &entity ? nullptr : anchor;
}

}  // namespace

void SVGEntity::CopyPose(const SVGEntity& source) {
  SetPosition(source.GetPosition());
  SetRotation(source.GetRotation());
  SetScale(source.GetScale());
  SetColour(source.m_Colour);
}

// ---- the tree ----

SVGEntityStore& SVGEntity::GetStore() {
  // Ownership does not follow later moves. Entities created under a detached entity stay in that
  // entity's store after it joins another tree, so it has to outlive their use there.
  SVGEntity* top = this;
  while (top->Parent()) top = top->Parent();
  if (!top->m_store) top->m_store = std::make_unique<SVGEntityStore>();
  return *top->m_store;
}

SVGEntity& SVGEntity::AddChildAfter(SVGEntity& child, SVGEntity* previous) {
  GeNode::AddChildAfter(child, previous);
  // The cached values still come from the old parent, so they are dropped for the whole subtree.
  child.TouchColour();
  child.TouchVisible();
  return child;
}

bool SVGEntity::RemoveChild(SVGEntity& child) {
  if (!GeNode::RemoveChild(child)) return false;
  child.TouchColour();
  child.TouchVisible();
  return true;
}

void SVGEntity::MoveToForegroud() {
  // Adding a child again moves it to the end of the list, and does nothing when it is already
  // last. It then also comes after any clip box among its siblings.
  if (SVGEntity* parent = Parent()) parent->AddChild(*this);
}

SVGGroup* SVGEntity::GetParentGroup() {
  SVGEntity* entity = this;
  while (entity && entity->m_Flags.m_Type != SVGEntityType_Group) entity = entity->Parent();
  return static_cast<SVGGroup*>(entity);
}

SVGHierarchy* SVGEntity::GetRoot() const {
  const SVGEntity* top = this;
  while (top->Parent()) top = top->Parent();
  return dynamic_cast<SVGHierarchy*>(const_cast<SVGEntity*>(top));
}

// ---- transform ----

void SVGEntity::SetPositionPart(int axis, float value) {
  Vector4 position = GetPosition();
  position[axis] = value;
  SetPosition(position);
}

void SVGEntity::SetRotation(const Quaternion& rotation) {
  if (rotation != GetRotation()) SetRot(rotation);
}

void SVGEntity::SetScale(const Vector4& scale) {
  if (scale == GetScale()) return;
  // Only x and y count, since either being zero leaves no area to draw. The subtree is walked on
  // each real change of scale, which the comparison above avoids for equal values.
  TouchZeroScale(scale.x == 0 || scale.y == 0);
  GeNode::SetScale(scale);
}

void SVGEntity::TouchZeroScale(bool isZero) {
  SVGMetrics::NodesTouched++;
  m_Flags.m_ZeroScale = isZero;
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling()) child->TouchZeroScale(isZero);
}

// ---- appearance ----

void SVGEntity::SetColour(const Colour& colour) {
  if (colour == m_Colour) return;
  m_Colour = colour;
  TouchColour();
}

void SVGEntity::TouchColour() {
  SVGMetrics::NodesTouched++;
  m_Flags.m_ColourDirty = true;
  // A child that is already dirty has only dirty descendants, so the walk can stop there. This
  // holds because GetRenderColour cleans the ancestors before the entity itself.
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling())
    if (!child->m_Flags.m_ColourDirty) child->TouchColour();
}

const Colour& SVGEntity::GetRenderColour() {
  if (m_Flags.m_ColourDirty) {
    // The parent's value already includes its own ancestors. Opacities of .5, .5 and .8 down the
    // tree give .2 for the last entity.
    m_RenderColour = Parent() ? Parent()->GetRenderColour() * m_Colour : m_Colour;
    m_Flags.m_ColourDirty = false;
  }
  return m_RenderColour;
}

void SVGEntity::SetVisible(SVGVisibility visible) {
  if (visible == m_Flags.m_Visible) return;
  m_Flags.m_Visible = visible;
  TouchVisible();
}

void SVGEntity::TouchVisible() {
  SVGMetrics::NodesTouched++;
  m_Flags.m_VisibleDirty = true;
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling())
    if (!child->m_Flags.m_VisibleDirty) child->TouchVisible();
}

bool SVGEntity::IsVisible() {
  if (m_Flags.m_VisibleDirty) {
    const bool asParent = m_Flags.m_Visible == SVGVisibility_Inherit;
    // An explicit setting is decided without asking the parent, which may then stay dirty above a
    // clean child. TouchVisible can still stop at such a parent, because the child does not depend
    // on it. A root that inherits is visible.
    m_Flags.m_VisibleState = asParent ? !Parent() || Parent()->IsVisible() : m_Flags.m_Visible == SVGVisibility_Visible;
    m_Flags.m_VisibleDirty = false;
  }
  return m_Flags.m_VisibleState;
}

bool SVGEntity::IsShown() { return IsVisible() && (!Parent() || Parent()->IsShown()); }

bool SVGEntity::VisibleForRender() {
  constexpr float kMinAlpha = .03f;
  // The opacity includes that of all ancestors, so .1 inside .2 gives .02 and is not drawn. An
  // entity set visible under a hidden parent still passes, since only IsShown asks every ancestor.
  return IsVisible() && !m_Flags.m_ZeroScale && GetRenderColour().a > kMinAlpha;
}

// ---- the rectangle ----

std::array<Vector2, 4> SVGEntity::GetCorners() {
  const Matrix4& world = GetWorldMatrix();
  // The rectangle is relative to the position: an anchor of (-50, -10) and a size of (100, 20)
  // reach from there to (50, 10) before the world matrix applies.
  const Vector2 far = m_Anchor + m_Size;
  return {ToScene(world, m_Anchor), ToScene(world, {far.x, m_Anchor.y}), ToScene(world, {m_Anchor.x, far.y}),
          ToScene(world, far)};
}

SVGEntity::Bounds SVGEntity::GetBounds() {
  Bounds bounds;
  RecurseCalculateBounds(bounds);
  SVGMetrics::BoundsUpdated++;
  return bounds;
}

SVGEntity::Bounds SVGEntity::GetBoundsExlcudeChildren() {
  Bounds bounds;
  for (Vector2 corner : GetCorners()) bounds.Include(corner);
  return bounds;
}

void SVGEntity::RecurseCalculateBounds(Bounds& bounds) {
  for (Vector2 corner : GetCorners()) bounds.Include(corner);
  // Visibility is not checked, so hidden descendants enlarge the box too.
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling()) child->RecurseCalculateBounds(bounds);
}

std::array<Vector2, 4> SVGEntity::GetOutline() {
  const auto corners = GetCorners();
  // GetCorners goes row by row, so the last two are swapped to follow the outline without crossing
  // it.
  return {corners[0], corners[1], corners[3], corners[2]};
}

bool SVGEntity::Bounds::Overlaps(const Bounds& other) const {
  // Touching edges count: boxes from 0 to 10 and from 10 to 20 overlap. The point test below is
  // strict and leaves out the edge.
  return tl.x <= other.br.x && other.tl.x <= br.x && tl.y <= other.br.y && other.tl.y <= br.y;
}

bool SVGEntity::HitTest(Vector2 point) {
  const Bounds bounds = GetBounds();
  return bounds.tl.x < point.x && point.x < bounds.br.x && bounds.tl.y < point.y && point.y < bounds.br.y;
}

bool SVGEntity::HitTest(SVGEntity* other, bool allowForRotation) {
  if (!other || !GetBounds().Overlaps(other->GetBounds())) return false;
  // The boxes above include descendants and only rule out distant pairs. The exact test uses just
  // the two entities' own rotated rectangles.
  return !allowForRotation || MathUtils::SeperatingAxisHitTest(GetOutline(), other->GetOutline());
}

// ---- clipping and drawing ----

// The canvas has the same height and centre as the viewport.
void SVGEntity::ApplyClip() {
  TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get();
  if (!renderer) return;
  const Vector2 half = SVGHost::Get().canvasSize / 2.f;
  // Maps scene units from the centre to -1 to 1. With a canvas height of 1080 and a viewport of
  // 1920 x 1080, x is divided by 960 and y by 540. The casts matter, as an integer division would
  // give 0 here.
  const Vector2 scale(float(Drawing::GetHeight()) / float(Drawing::GetWidth()) / half.y, 1 / half.y);
  const Bounds bounds = GetBoundsExlcudeChildren();
  const Vector2 tl = glm::clamp(bounds.tl * scale, -1.f, 1.f), br = glm::clamp(bounds.br * scale, -1.f, 1.f);
  renderer->ApplyClip({tl, br});
}

void SVGEntity::Render() {
  // The flush comes before the clip region is pushed, so sprites queued earlier are drawn first.
  if (m_ShouldFlushText)
    if (TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get()) renderer->FlushQueuedSprites();
  if (m_ClipBox)
    if (SVGHierarchy* root = GetRoot()) root->PushClipRegion(*this);
}

// ---- searching ----

SVGEntity* SVGEntity::Find(std::string_view name, const Class& type) {
  SVGMetrics::BeginFindTimer();
  SVGMetrics::FindCalls++;
  SVGEntity* found = nullptr;
  // The fast lookup takes only the exact class. The traversal after it also accepts derived
  // classes, and it serves entities that are not a hierarchy.
  if (auto* hierarchy = dynamic_cast<SVGHierarchy*>(this)) found = hierarchy->FastFind(name, type.exact);
  if (!found) found = FindInternal(name, type);
  SVGMetrics::EndFindTimer();
  return found;
}

SVGEntity* SVGEntity::FindInternal(std::string_view name, const Class& type) {
  SVGMetrics::FindTraversals++;
  if (GetName() == name && type.accepts(*this)) return this;
  // Calls itself and not Find, so one search is timed and counted once. The order is depth first,
  // a parent before its children.
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling())
    if (SVGEntity* found = child->FindInternal(name, type)) return found;
  return nullptr;
}

// To list all matches, pass each result as the next `previous`. Each call walks from the start
// again, and a `previous` that is not a descendant gives null.
SVGEntity* SVGEntity::FindNextChildByNameRecursive(std::string_view name, const SVGEntity* previous) {
  // Visits all descendants in order, but compares names only after `previous`.
  bool isAfterPrevious = !previous;
  for (SVGEntity* entity = FirstChild(); entity;) {
    if (isAfterPrevious && entity->GetName() == name) return entity;
    // Set after the comparison, so that `previous` itself is not returned again.
    isAfterPrevious = isAfterPrevious || entity == previous;
    if (entity->FirstChild()) {
      entity = entity->FirstChild();
      continue;
    }
    while (entity != this && !entity->NextSibling()) entity = entity->Parent();
    // Having climbed back to this entity means that the subtree is done; its own siblings are not
    // visited.
    entity = entity == this ? nullptr : entity->NextSibling();
  }
  return nullptr;
}

// ---- copying ----

std::unique_ptr<SVGEntity> SVGEntity::CopyEntity(const SVGEntity& source) {
  // Indexed by the type tag, so the order must match SVGEntityType.
  static constexpr const char* kTypeNames[SVGEntityType_Total] = {"Entity", "HitBox", "Image", "Panel", "Shatter",
                                                                  "Wave",   "Path",   "Text",  "Group"};
  // The tag alone decides which class is made, so a hierarchy, which is tagged as a group, is
  // copied as a plain SVGGroup.
  switch (source.m_Flags.m_Type) {
    case SVGEntityType_Entity:
      return std::make_unique<SVGEntity>(source);
    case SVGEntityType_Image:
      return std::make_unique<SVGImage>(static_cast<const SVGImage&>(source));
    case SVGEntityType_Panel:
      return std::make_unique<SVGPanel>(static_cast<const SVGPanel&>(source));
    case SVGEntityType_Text:
      return std::make_unique<SVGText>(static_cast<const SVGText&>(source));
    case SVGEntityType_Group:
      return std::make_unique<SVGGroup>(static_cast<const SVGGroup&>(source));
    default:
      Kiv::Debug::LogError("SVG EntityType SVGEntityType_", kTypeNames[source.m_Flags.m_Type],
                           " CopyEntity not supported");
      return nullptr;
  }
}

// Within the source, the copies would be copied again without end.
void SVGEntity::CopyChildren(const SVGEntity* source) {
  if (source && !IsWithin(*source)) RecurseCopy(*source, *this);
}

void SVGEntity::RecurseCopy(const SVGEntity& source, SVGEntity& target) {
  for (const SVGEntity* child = source.FirstChild(); child; child = child->NextSibling()) {
    // A new group already has an anchor, which takes the place of the old one.
    SVGEntity* copy = child == anchorOf(source) ? anchorOf(target) : nullptr;
    if (copy)
      copy->CopyPose(*child);
    else if (auto made = CopyEntity(*child))
      copy = &target.Adopt(std::move(made));
    // Leaves out the whole branch, since its children would have no parent in the copy.
    if (!copy) continue;
    // Copies the text, so the new entity does not depend on a name that the source only borrows.
    copy->SetName(child->GetName());
    RecurseCopy(*child, *copy);
  }
}
