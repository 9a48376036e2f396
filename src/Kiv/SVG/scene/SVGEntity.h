#pragma once
#include <array>
#include <cmath>
#include <memory>
#include <typeinfo>
#include <vector>

#include "Kiv/SVG/scene/GeNode.h"
#include "Kiv/SVG/scene/SVGEntityStore.h"

class SVGGroup;
class SVGHierarchy;

enum SVGEntityType {
  SVGEntityType_Entity,
  SVGEntityType_HitBox,
  SVGEntityType_Image,
  SVGEntityType_Panel,
  SVGEntityType_Shatter,
  SVGEntityType_Wave,  // also SVGDonut
  SVGEntityType_Path,
  SVGEntityType_Text,
  SVGEntityType_Group,  // also SVGHierarchy
  SVGEntityType_Total
};

enum SVGVisibility {
  SVGVisibility_Inherit = -1,  // the same as the parent
  SVGVisibility_Hidden = 0,
  SVGVisibility_Visible = 1
};

// The file format of a scene. Texts are laid out differently for each.
enum SVGSourceFormat { eSVG, eUIT };

// An element of a vector scene: a coloured rectangle in a tree. Colour and opacity multiply down the tree. x grows to
// the right and y down.
//
// The root owns every entity created in its tree until the root is destroyed, even entities that were detached.
class SVGEntity : public GeNode {
 public:
  SVGEntity() = default;
  // Copies only the position, rotation, scale and colour.
  explicit SVGEntity(const SVGEntity& source) : GeNode() { CopyPose(source); }

  // ---- the tree ----
  // Makes an entity and adds it as the last child.
  template <class T, class... Arguments>
  T& Create(Arguments&&... arguments) {
    return static_cast<T&>(AddChild(GetStore().Make<T>(std::forward<Arguments>(arguments)...)));
  }
  SVGEntity& Adopt(std::unique_ptr<SVGEntity> child) { return AddChild(GetStore().Keep(std::move(child))); }
  // Reparents an entity, which then inherits colour and visibility from its new parents. An entity that is owned
  // elsewhere must stay alive while the scene is in use.
  SVGEntity& AddChild(SVGEntity& child) { return AddChildAfter(child, static_cast<SVGEntity*>(LastChild())); }
  SVGEntity& AddChildAfter(SVGEntity& child, SVGEntity* previous);
  bool RemoveChild(SVGEntity& child);  // false when it is no child of this
  void MoveToForegroud();              // draws it over its siblings

  SVGEntity* Parent() const { return static_cast<SVGEntity*>(GeNode::Parent()); }
  SVGEntity* FirstChild() const { return static_cast<SVGEntity*>(GeNode::FirstChild()); }
  SVGEntity* NextSibling() const { return static_cast<SVGEntity*>(GeNode::NextSibling()); }
  SVGGroup* GetParentGroup();     // this or the nearest group above it; null when there is none
  SVGHierarchy* GetRoot() const;  // null for an entity that is in no scene

  // ---- transform ----
  const Vector4& GetPosition() const { return GetPos(); }
  void SetPosition(const Vector4& position) {
    if (position != GetPosition()) SetPos(position);
  }
  void SetPositionX(float x) { SetPositionPart(0, x); }
  void SetPositionY(float y) { SetPositionPart(1, y); }
  void SetPositionZ(float z) { SetPositionPart(2, z); }
  const Quaternion& GetRotation() const { return GetRot(); }
  void SetRotation(const Quaternion& rotation);
  void SetRotation(float radians) { SetRot(Turned(radians)); }
  // A rotation in the plane of the scene. The quaternion holds half the angle.
  static Quaternion Turned(float radians) { return {std::cos(radians / 2), 0, 0, std::sin(radians / 2)}; }
  using GeNode::GetScale;
  void SetScale(const Vector4& scale);
  void SetScale(float scale) { SetScale(Vector4(scale, scale, scale, GetScale().w)); }
  TransformFrame& GetTransform() { return GeNode::GetPivot(); }
  const Matrix4& GetWorldMatrix() { return GetTransform().GetWorldMatrix(); }
  Vector4 GetWorldPosition() { return GetWorldMatrix()[3]; }

  // ---- appearance ----
  const Colour& GetColour() const { return m_Colour; }
  void SetColour(const Colour& colour);
  float GetOpacity() const { return m_Colour.a; }
  void SetOpacity(float opacity) { SetColour({m_Colour.r, m_Colour.g, m_Colour.b, opacity}); }
  const Colour& GetRenderColour();  // its colour multiplied by those of all ancestors
  SVGVisibility GetVisible() const { return m_Flags.m_Visible; }
  void SetVisible(SVGVisibility visible);
  void SetVisible(bool visible) { SetVisible(visible ? SVGVisibility_Visible : SVGVisibility_Hidden); }
  void SetVisible(int visible) {
    SetVisible(visible == 0 || visible == 1 ? SVGVisibility(visible) : SVGVisibility_Inherit);
  }
  // The visibility setting. An entity set visible returns true even under a hidden parent, where it is not drawn.
  bool IsVisible();
  bool IsShown();  // true when neither it nor any ancestor is hidden
  bool VisibleForRender();
  SVGEntityType GetSVGEntityType() const { return m_Flags.m_Type; }
  SVGSourceFormat GetSVGSourceFormat() const { return m_SVGSourceFormat; }
  void SetSVGSourceFormat(SVGSourceFormat format) { m_SVGSourceFormat = format; }
  // Flushes queued text first, so that this entity covers it.
  void SetShouldFlushText(bool flush) { m_ShouldFlushText = flush; }

  // ---- the rectangle ----
  Vector2 GetAnchor() const { return m_Anchor; }  // the upper left corner, relative to the entity's position
  void SetAnchor(Vector2 anchor) { m_Anchor = anchor; }
  void ApplyAnchorOffset(Vector2 offset) { SetAnchor(offset); }  // replaces a removed anchor entity
  Vector2 GetSize() const { return m_Size; }
  void SetSize(Vector2 size) { m_Size = size; }
  void SetWidth(float width) { m_Size.x = width; }
  void SetHeight(float height) { m_Size.y = height; }

  // An axis-aligned bounding box in scene space, of an entity alone or with its descendants. An empty group gives an
  // inverted box.
  struct Bounds {
    Vector2 tl{100000}, br{-100000};
    void Include(Vector2 point) { tl = glm::min(tl, point), br = glm::max(br, point); }
    bool Overlaps(const Bounds& other) const;
  };
  virtual Bounds GetBounds();
  virtual Bounds GetBoundsExlcudeChildren();
  virtual void RecurseCalculateBounds(Bounds& bounds);
  // The four corners in scene space, in order along the outline.
  std::array<Vector2, 4> GetOutline();
  bool HitTest(Vector2 point);
  bool HitTest(SVGEntity* other, bool allowForRotation);

  // ---- clipping and drawing ----
  // A clip box clips all its later siblings to its rectangle.
  void SetClipBox(bool clips, bool dontRenderClipBox) {
    m_ClipBox = clips, m_ClipBoxSuppressesRender = dontRenderClipBox;
  }
  bool IsClipBox() const { return m_ClipBox; }
  virtual void ApplyClip();
  void Render() override;
  virtual void RefreshAssets() {}  // called after textures were loaded or unloaded
  virtual void OnGUIRender() {}    // see OnGUIRenderer

  // ---- searching ----
  // Returns the first entity with that name and class among this and its descendants, or null.
  template <class T = SVGEntity>
  T* Find(std::string_view name) {
    return static_cast<T*>(Find(name, Class::Of<T>()));
  }
  // Returns the first descendant with that name after `previous`, which may be null.
  SVGEntity* FindNextChildByNameRecursive(std::string_view name, const SVGEntity* previous);

  // ---- copying ----
  // Logs an error and returns null for types that cannot be copied.
  static std::unique_ptr<SVGEntity> CopyEntity(const SVGEntity& source);
  // Copies the descendants of `source` under this entity, skipping those that cannot be copied. Does nothing when this
  // entity is inside `source`.
  void CopyChildren(const SVGEntity* source);

  // The class that a search looks for.
  struct Class {
    const std::type_info& exact;
    bool (*accepts)(const SVGEntity&);  // also accepts derived classes
    template <class T>
    static Class Of() {
      return {typeid(T), [](const SVGEntity& entity) {
                if constexpr (std::is_same_v<T, SVGEntity>)
                  return true;
                else
                  return dynamic_cast<const T*>(&entity) != nullptr;
              }};
    }
  };

 protected:
  explicit SVGEntity(SVGEntityType type) { SetSVGEntityType(type); }
  // Sets the type tag, which other code relies on for casts.
  void SetSVGEntityType(SVGEntityType type) { m_Flags.m_Type = type; }
  void CopyPose(const SVGEntity& source);  // copies position, rotation, scale and colour
  std::array<Vector2, 4> GetCorners();     // upper left, upper right, lower left, lower right, in the scene
  static Vector2 ToScene(const Matrix4& world, Vector2 point) {
    return {world[0].x * point.x + world[1].x * point.y + world[3].x,
            world[0].y * point.x + world[1].y * point.y + world[3].y};
  }
  bool SkipsClipBox() const { return m_ClipBox && m_ClipBoxSuppressesRender; }

 private:
  SVGEntityStore& GetStore();
  void SetPositionPart(int axis, float value);
  void TouchColour();
  void TouchVisible();
  void TouchZeroScale(bool isZero);
  SVGEntity* Find(std::string_view name, const Class& type);
  SVGEntity* FindInternal(std::string_view name, const Class& type);
  static void RecurseCopy(const SVGEntity& source, SVGEntity& target);

  struct Flags {
    SVGEntityType m_Type = SVGEntityType_Entity;
    SVGVisibility m_Visible = SVGVisibility_Inherit;
    // Cached values. When an entity is dirty, so are all its descendants.
    bool m_VisibleDirty = true, m_VisibleState = true, m_ColourDirty = true;
    bool m_ZeroScale = false;  // updated by the last scale change of this entity or an ancestor
  };
  Flags m_Flags;
  SVGSourceFormat m_SVGSourceFormat = eSVG;
  bool m_ShouldFlushText = false, m_ClipBox = false, m_ClipBoxSuppressesRender = false;
  Vector2 m_Anchor{0}, m_Size{0};
  Colour m_Colour, m_RenderColour;
  std::unique_ptr<SVGEntityStore> m_store;  // created on demand while this entity is the root
};
