#pragma once
#include "Kiv/SVG/scene/SVGEntity.h"
#include "Kiv/SVG/scene/SVGGroupShadow.h"

class SVGHitBox;
class SVGImage;
class SVGPanel;
class SVGText;

// Groups other entities. Its content is parented to an inner entity, the anchor, and can be scrolled as a whole through
// another one, the pivot.
class SVGGroup : public SVGEntity {
 public:
  SVGGroup();
  explicit SVGGroup(const SVGGroup& source);  // without its content

  SVGEntity* GetAnchor() const { return m_Anchor ? m_Anchor : const_cast<SVGGroup*>(this); }
  // Replaces the anchor with its only child.
  void RemoveAnchor();

  SVGEntity* GetPivot() const { return m_Pivot.get(); }  // null until it is created
  // Inserts the pivot, which from then on parents and moves all of the group's content.
  SVGEntity* CreatePivot();
  Vector4 GetOffset() const { return m_Pivot ? m_Pivot->GetPosition() : Vector4(0); }
  void SetOffset(const Vector4& offset) { CreatePivot()->SetPosition(offset); }

  // The anchor's direct children of exactly that class. Indices start at 0.
  template <class T>
  int GetNumChildren() const {
    int count = 0;
    while (GetEntity<T>(count)) count++;
    return count;
  }
  template <class T>
  T* GetEntity(int index) const {
    for (SVGEntity* child = GetAnchor()->FirstChild(); child; child = child->NextSibling())
      if (typeid(*child) == typeid(T) && index-- == 0) return static_cast<T*>(child);
    return nullptr;
  }
  int GroupCount() const { return GetNumChildren<SVGGroup>(); }
  int ImageCount() const;
  int PanelCount() const;
  int HitBoxCount() const;
  int TextCount() const;
  SVGGroup* GetGroup(int index) const { return GetEntity<SVGGroup>(index); }
  SVGImage* GetImage(int index) const;
  SVGPanel* GetPanel(int index) const;
  SVGHitBox* GetHitBox(int index) const;
  SVGText* GetText(int index) const;

  // Return the first descendant with that name, or null.
  SVGGroup* FindGroup(std::string_view name);
  SVGText* FindText(std::string_view name);
  SVGHitBox* FindHitBox(std::string_view name);
  SVGImage* FindImage(std::string_view name);

  void RecurseCalculateBounds(Bounds& bounds) override;  // without its own rectangle
  // The bounds of only the anchor's direct children that are visible or touchable.
  Bounds GetBoundsOLD();

  // Scene files can define a drop shadow, but shadows are not drawn, so this stores nothing.
  void SetShadow(float /*opacity*/, float /*distance*/, float /*angle*/) {}
  bool HasShadow() const { return !m_Shadow.IsNull(); }
  float GetShadowOpacity() const { return m_Shadow.m_ShadowOpacity; }
  float GetShadowDistance() const { return m_Shadow.m_ShadowDistance; }
  float GetShadowAngle() const { return m_Shadow.m_ShadowAngle; }
  Vector3 GetShadowOffset() const { return m_Shadow.m_ShadowOffset; }

 private:
  std::unique_ptr<SVGEntity> m_Pivot;
  SVGEntity* m_Anchor = nullptr;  // null once it is removed
  SVGEntity m_anchorEntity;
  SVGGroupShadow m_Shadow;
};
