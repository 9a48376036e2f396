/*
 * Builds the frame of a group and answers queries about its content. Content hangs below an anchor
 * entity that is a member of the group, and a pivot can later be put between the group and that
 * anchor. Counts, indexed access and GetBoundsOLD start at GetAnchor(), so they work the same with
 * or without a pivot, and fall back to the group itself once the anchor is removed.
 */
#include "Kiv/SVG/scene/SVGGroup.h"

#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/scene/SVGHitBox.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/SVGText.h"

SVGGroup::SVGGroup() : SVGEntity(SVGEntityType_Group) {
  m_anchorEntity.BorrowName("Anchor");
  m_Anchor = &AddChild(m_anchorEntity);
}

SVGGroup::SVGGroup(const SVGGroup& source) : SVGGroup() { CopyPose(source); }

// The content is fetched before the anchor is destroyed, and m_Anchor is cleared before the
// content is added again directly under the group.
void SVGGroup::RemoveAnchor() {
  if (!m_Anchor) return;
  SVGEntity* content = m_Anchor->FirstChild();
  m_Anchor->Destroy();
  m_Anchor = nullptr;
  if (content) AddChild(*content);
}

// Repeated calls return the same pivot. The loop ends because AddChild takes each child away from
// the group, so the pivot itself may only be added after it.
SVGEntity* SVGGroup::CreatePivot() {
  if (m_Pivot) return m_Pivot.get();
  m_Pivot = std::make_unique<SVGEntity>();
  m_Pivot->BorrowName("Pivot");
  if (m_Anchor) m_Pivot->AddChild(*m_Anchor);
  while (SVGEntity* child = FirstChild()) m_Pivot->AddChild(*child);
  return &AddChild(*m_Pivot);
}

// These are defined here because typeid and static_cast need the full classes, which the header
// only declares. Each count rescans the children per match: three images take four scans.
int SVGGroup::ImageCount() const { return GetNumChildren<SVGImage>(); }
int SVGGroup::PanelCount() const { return GetNumChildren<SVGPanel>(); }
int SVGGroup::HitBoxCount() const { return GetNumChildren<SVGHitBox>(); }
int SVGGroup::TextCount() const { return GetNumChildren<SVGText>(); }
SVGImage* SVGGroup::GetImage(int index) const { return GetEntity<SVGImage>(index); }
SVGPanel* SVGGroup::GetPanel(int index) const { return GetEntity<SVGPanel>(index); }
SVGHitBox* SVGGroup::GetHitBox(int index) const { return GetEntity<SVGHitBox>(index); }
SVGText* SVGGroup::GetText(int index) const { return GetEntity<SVGText>(index); }

SVGGroup* SVGGroup::FindGroup(std::string_view name) { return Find<SVGGroup>(name); }
SVGText* SVGGroup::FindText(std::string_view name) { return Find<SVGText>(name); }
SVGHitBox* SVGGroup::FindHitBox(std::string_view name) { return Find<SVGHitBox>(name); }
SVGImage* SVGGroup::FindImage(std::string_view name) { return Find<SVGImage>(name); }

void SVGGroup::RecurseCalculateBounds(Bounds& bounds) {
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling()) child->RecurseCalculateBounds(bounds);
}

// Hit boxes and texts count even when hidden, images and panels only if VisibleForRender, groups
// only if IsVisible. Other types are left out.
SVGEntity::Bounds SVGGroup::GetBoundsOLD() {
  Bounds bounds;
  for (SVGEntity* child = GetAnchor()->FirstChild(); child; child = child->NextSibling()) {
    const SVGEntityType type = child->GetSVGEntityType();
    const bool isImage = type == SVGEntityType_Image || type == SVGEntityType_Panel;
    if (type == SVGEntityType_HitBox || type == SVGEntityType_Text || (isImage && child->VisibleForRender()) ||
        (type == SVGEntityType_Group && child->IsVisible()))
      child->RecurseCalculateBounds(bounds);
  }
  SVGMetrics::BoundsUpdated++;
  return bounds;
}
