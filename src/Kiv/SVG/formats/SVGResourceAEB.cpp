/*
 * Turns a flat list of records into a tree of entities. ParseAEB empties the scene and takes one
 * top-level record after another; UnpackNextAEBEntity consumes a record, has MakeAEBEntity create
 * the entity, fills in the common values with applyRecord and calls itself for the children. The
 * view `entities` is the single read position of the whole recursion, so a record must be consumed
 * even when nothing is made from it. A false result travels up through all levels and makes
 * ParseAEB discard the scene.
 */
#include <cmath>

#include "Kiv/SVG/formats/Aeb.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/scene/SVGHitBox.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "core/framework/debug/Debug.h"

// Reads scenes in the binary format, to which the game's own screens are compiled.

using namespace Aeb;

namespace {

SVGEntity* makeGroup(const AebEntity& record, SVGEntity& parent) {
  // The group already has its anchor, so nothing is created; the record's values and children go
  // to that anchor.
  if (record.attributes & AebEntityFlag_Anchor) return parent.GetParentGroup()->GetAnchor();
  auto& group = parent.Create<SVGGroup>();
  // Without this flag the shared words do not hold shadow values and must not be read as such.
  if (record.attributes & AebEntityFlag_Shadow)
    group.SetShadow(record.shadowopacity, record.shadowdistance, record.shadowangle);
  return &group;
}

// Text boxes create no entity, because every text has its own box in this format.
SVGEntity* makeBox(const AebEntity& record, SVGEntity& parent) {
  const int kind = record.attributes & AebEntityRectType_Mask;
  if (kind != AebEntityRectType_HitBox && kind != AebEntityRectType_ClipBox) return nullptr;
  auto& box = parent.Create<SVGHitBox>();
  box.SetSize({record.w, record.h});
  if (kind == AebEntityRectType_ClipBox) box.SetClipBox(true, true);
  return &box;
}

SVGEntity* makeText(const AebEntity& record, SVGEntity& parent, const StringTable& strings) {
  auto& text = parent.Create<SVGText>();
  text.SetSVGSourceFormat(eUIT);
  text.SetTextBox(SVGTextBox_Wrap, {record.ax, record.ay}, {record.w, record.h});
  text.SetDictionary("Localization.xml");
  text.SetFont(std::string(strings.Get(record.fontfamily)));
  text.SetFontSize(record.fontsize);
  // The shifted bits are cast directly, so the enum must number its values as the file does: 0x100
  // gives 1, the centre.
  text.SetAlignment(SVGTextAlignmentHorz((record.attributes & AebEntityAlignHorz_Mask) >> AebEntityAlignHorz_Shift));
  text.SetAlignment(SVGTextAlignmentVert((record.attributes & AebEntityAlignVert_Mask) >> AebEntityAlignVert_Shift));
  text.SetStrokeColour(toColour(record.stroke));
  text.SetFillColour(toColour(record.c));
  text.SetTextTag(strings.Get(record.fonttext));
  return &text;
}

// The corners of a panel are not enlarged with its group.
Vector2 cornerDivisor(const SVGGroup& group) {
  // Scales 0.5 and 0 give 1, which also rules out a division by zero; 2 gives 2 and -3 gives -3.
  const auto divisor = [](float scale) { return std::fabs(scale) < 1 ? 1 : scale; };
  return {divisor(group.GetScale().x), divisor(group.GetScale().y)};
}

void applyRecord(SVGEntity& entity, const AebEntity& record, const StringTable& strings) {
  if (entity.GetSVGEntityType() != SVGEntityType_HitBox) entity.SetSVGSourceFormat(eUIT);
  // The name stays in the string table, which must therefore outlive the entity.
  entity.BorrowName(strings.Get(record.name));
  entity.SetPosition({record.px, record.py, 0, 0});
  entity.SetRotation(record.r);
  entity.SetScale(Vector4(record.sx, record.sy, 1, 0));
  entity.SetColour(toColour(record.c));
  entity.SetAnchor({record.ax, record.ay});
  if (record.attributes & AebEntityFlag_Hidden) entity.SetVisible(false);
}

}  // namespace

bool SVGResource::ParseAEB(std::string_view bytes) {
  const Reader file(bytes);
  const AebHeader& header = file.GetHeader();
  StartScene(float(header.width), float(header.height));
  // The old table may go only now, after StartScene has destroyed the entities that borrowed names
  // from it.
  m_AEBStringTable = std::make_unique<StringTable>(file);
  std::string_view entities = file.GetTable(header.entitytable);
  // A rest shorter than one record ends the loop without an error.
  bool isWhole = file.IsGood();
  while (isWhole && entities.size() >= sizeof(AebEntity)) isWhole = UnpackNextAEBEntity(m_Hierarchy.get(), entities, 0);
  if (!isWhole) StartScene(0, 0);
  m_Hierarchy->Serialize();
  return isWhole;
}

std::string_view SVGResource::GetStringFromAEBTable(int startIndex) const {
  return m_AEBStringTable ? m_AEBStringTable->Get(startIndex) : std::string_view();
}

// Unpacks one record and its descendants. Descendants of a record that creates no entity are skipped.
bool SVGResource::UnpackNextAEBEntity(SVGEntity* parent, std::string_view& entities, int depth) {
  constexpr int kDeepest = 100;
  const auto record = AebEntity::ReadEntity(entities);
  // The depth limit bounds the recursion, whose depth is otherwise set by the file.
  if (!record || record->children < 0 || depth > kDeepest) return false;
  SVGEntity* entity = parent ? MakeAEBEntity(*record, *parent) : nullptr;
  if (entity) applyRecord(*entity, *record, *m_AEBStringTable);
  // An exaggerated count does no harm to the loop: it stops with false as soon as the bytes run
  // out.
  for (int i = 0; i < record->children; i++)
    if (!UnpackNextAEBEntity(entity, entities, depth + 1)) return false;
  return true;
}

SVGEntity* SVGResource::MakeAEBEntity(const AebEntity& record, SVGEntity& parent) const {
  const auto withTexture = [&](auto& entity) {
    entity.SetSize({record.w, record.h});
    SetTextureFile(entity, GetStringFromAEBTable(record.source));
    return &entity;
  };
  switch ((record.attributes & AebEntityType_Mask) >> AebEntityType_Shift) {
    case AebEntityType_Group:
      return makeGroup(record, parent);
    case AebEntityType_Image:
      return withTexture(parent.Create<SVGImage>());
    case AebEntityType_Panel: {
      SVGPanel* panel = withTexture(parent.Create<SVGPanel>());
      // The texture must be set by now, as its size and not the panel's counts. A texture 90 wide
      // has corners of about 30, or 15 in a group of scale 2.
      panel->SetCornerSize(panel->GetTextureSize() * kCornerShare / cornerDivisor(*parent.GetParentGroup()));
      return panel;
    }
    case AebEntityType_Text:
      return makeText(record, parent, *m_AEBStringTable);
    case AebEntityType_Rect:
      return makeBox(record, parent);
    default:
      // The scene still loads, but without this entity and its descendants.
      Kiv::Debug::LogError("Unsupported svg entity");
      return nullptr;
  }
}
