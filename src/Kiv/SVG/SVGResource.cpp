#include "Kiv/SVG/SVGResource.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "Kiv/SVG/Aeb.h"
#include "Kiv/SVG/SVGAnimationResource.h"
#include "Kiv/SVG/SVGHitBox.h"
#include "Kiv/SVG/SVGImage.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/SVGPanel.h"
#include "core/framework/Debug.h"
#include "core/framework/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/Codecs.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

SVGResource::SVGResource() : m_Hierarchy(std::make_unique<SVGHierarchy>()) {}
SVGResource::~SVGResource() = default;

void SVGResource::StartScene(float width, float height) {
  m_Width = width;
  m_Height = height;
  m_Hierarchy = std::make_unique<SVGHierarchy>();
}

bool SVGResource::Load(const std::string& fileName) {
  SVGMetrics::BeginLoadTimer();
  const std::string& root = Kiv::EngineConfig::ASSET_MANAGER_ROOT;
  m_Name = "SVG/" + fileName;
  bool isLoaded = false;
  if (const auto bytes = Resources::LoadBytes(root + m_Name.substr(0, m_Name.find('.')) + ".aeb")) {
    m_isUIT = true;
    isLoaded = ParseAEB(*bytes);
  } else if (const auto text = Resources::LoadText(root + m_Name)) {
    std::string ending = fileName.substr(std::min(fileName.rfind('.'), fileName.size()));
    std::transform(ending.begin(), ending.end(), ending.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    m_isUIT = ending.find("UIT") != ending.npos;
    pugi::xml_document document;
    isLoaded = readXml(*text, document) &&
               (m_isUIT ? ParseUIT(document.document_element()) : Parse(document.document_element()));
  }
  if (!isLoaded) logError("No readable scene: " + fileName);
  SVGMetrics::EndLoadTimer();
  return isLoaded;
}

void SVGResource::SetTextureFile(SVGTexturedEntity& entity, std::string_view fileName) const {
  const auto other = m_vTextureSubstitutions.find(fileName);
  const std::string_view name = other == m_vTextureSubstitutions.end() ? fileName : other->second;
  if (entity.GetSVGEntityType() == SVGEntityType_Panel)
    static_cast<SVGPanel&>(entity).SetTexture(name);
  else
    entity.SetTexture(name);
}

std::string ExtractFilename(std::string fileName) {
  std::replace(fileName.begin(), fileName.end(), '\\', '/');
  if (const size_t folder = fileName.rfind("PNG/"); folder != fileName.npos) return fileName.substr(folder);
  return "PNG/" + fileName.substr(fileName.rfind('/') + 1);
}

Colour SVGResource::WebToRgb(std::string_view colour) {
  if (!colour.starts_with('#')) return {};
  const std::string_view digits = colour.substr(1, colour.find(';') - 1);
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (error != std::errc() || end != digits.data() + digits.size()) return {};
  const auto part = [value](int shift) { return float(value >> shift & 255) / 255; };
  if (digits.size() < 8) return {part(16), part(8), part(0), 1};
  return {part(24), part(16), part(8), part(0)};
}

// ---- the binary format ----

namespace {

// Texts in these files have one byte for each letter.
std::string fromLatin(std::string_view text) {
  return toUtf8(std::u16string(reinterpret_cast<const unsigned char*>(text.data()),
                               reinterpret_cast<const unsigned char*>(text.data()) + text.size()));
}

}  // namespace

struct SVGResource::AebWalk {
  const aeb::Reader& file;
  size_t next = 0, count = 0;
};

bool SVGResource::ParseAEB(std::string_view bytes) {
  const aeb::Reader file(bytes);
  const aeb::AebHeader& header = file.GetHeader();
  StartScene(float(header.width), float(header.height));
  AebWalk walk{file, 0, file.IsGood() ? file.Count<aeb::AebEntity>(header.entitytable) : 0};
  bool isWhole = file.IsGood();
  while (isWhole && walk.next < walk.count) isWhole = UnpackNextAEBEntity(*m_Hierarchy, walk, 0);
  if (!isWhole) StartScene(0, 0);
  m_Hierarchy->Serialize();
  return isWhole;
}

// One record and all below it. What belongs to a record that makes nothing goes with it.
bool SVGResource::UnpackNextAEBEntity(SVGEntity& parent, AebWalk& walk, int depth) {
  constexpr int kDeepest = 100;
  if (walk.next >= walk.count || depth > kDeepest) return false;
  const auto record = walk.file.Get<aeb::AebEntity>(walk.file.GetHeader().entitytable, walk.next++);
  if (record.children < 0) return false;
  SVGEntity* entity = MakeAEBEntity(record, parent, walk.file);
  std::optional<SVGEntity> nobody;
  if (!entity) entity = &nobody.emplace();
  for (int i = 0; i < record.children; i++)
    if (!UnpackNextAEBEntity(*entity, walk, depth + 1)) return false;
  return true;
}

SVGEntity* SVGResource::MakeAEBEntity(const aeb::AebEntity& record, SVGEntity& parent, const aeb::Reader& file) const {
  SVGEntity* entity = nullptr;
  const Vector2 size(record.w, record.h);
  const int flags = record.attributes;
  switch (flags & aeb::AebEntityType_Mask) {
    case aeb::AebEntityType_Group:
      if (flags & aeb::AebEntityFlag_Anchor) {
        SVGGroup* group = parent.GetParentGroup();
        entity = group ? group->GetAnchor() : nullptr;
      } else {
        entity = &parent.Create<SVGGroup>();
      }
      break;
    case aeb::AebEntityType_Image: {
      auto& image = parent.Create<SVGImage>();
      image.SetSize(size);
      SetTextureFile(image, file.GetText(record.Source()));
      entity = &image;
      break;
    }
    case aeb::AebEntityType_Panel: {
      auto& panel = parent.Create<SVGPanel>();
      panel.SetSize(size);
      SetTextureFile(panel, file.GetText(record.Source()));
      panel.SetCornerSize(CornerSizeFor(panel));
      entity = &panel;
      break;
    }
    case aeb::AebEntityType_Text: {
      auto& text = parent.Create<SVGText>();
      SetUpText(record, text, file);
      entity = &text;
      break;
    }
    case aeb::AebEntityType_Rect: {
      const int kind = flags & aeb::AebEntityRectType_Mask;
      if (kind != aeb::AebEntityRectType_HitBox && kind != aeb::AebEntityRectType_ClipBox) break;
      entity = &parent.Create<SVGHitBox>();
      entity->SetSize(size);
      if (kind == aeb::AebEntityRectType_ClipBox) entity->SetClipBox(true, true);
      break;
    }
    default:
      Kiv::Debug::LogError("Unsupported svg entity");
  }
  if (!entity) return nullptr;
  entity->SetSVGSourceFormat(eUIT);
  entity->SetName(file.GetText(record.name));
  entity->SetPosition({record.px, record.py, 0, 0});
  if (record.r != 0) entity->SetRotation(record.r);
  entity->SetScale(Vector4(record.sx, record.sy, 1, 0));
  entity->SetColour(aeb::toColour(record.c));
  entity->SetAnchor({record.ax, record.ay});
  if (flags & aeb::AebEntityFlag_Hidden) entity->SetVisible(false);
  return entity;
}

// A third of the panel as it was drawn. The corners of a panel in an enlarged group stay as small as they were.
Vector2 SVGResource::CornerSizeFor(SVGPanel& panel) {
  constexpr float kThird = .333f;
  const auto enlarged = [](float scale) { return std::fabs(scale) < 1 ? 1 : scale; };
  const SVGGroup* group = panel.GetParentGroup();
  const Vector4 scale = group ? group->GetScale() : Vector4(1);
  return panel.GetTextureSize() * kThird / Vector2(enlarged(scale.x), enlarged(scale.y));
}

void SVGResource::SetUpText(const aeb::AebEntity& record, SVGText& text, const aeb::Reader& file) {
  text.SetSVGSourceFormat(eUIT);
  text.SetTextBox(SVGTextBox_Wrap, {record.ax, record.ay}, {record.w, record.h});
  text.SetDictionary("Localization.xml");
  text.SetFont(std::string(file.GetText(record.FontFamily())));
  text.SetFontSize(record.FontSize());
  text.SetAlignment(SVGTextAlignmentHorz(record.attributes >> aeb::AebEntityAlignHorz_Shift & 3));
  text.SetAlignment(SVGTextAlignmentVert(record.attributes >> aeb::AebEntityAlignVert_Shift & 3));
  text.SetStrokeColour(aeb::toColour(record.Stroke()));
  text.SetFillColour(aeb::toColour(record.c));
  text.SetTextTag(fromLatin(file.GetText(record.FontText())));
}

// ---- after an SVG file ----

void SVGResource::Optimize() {
  OptimizeAnchors(m_Hierarchy.get());
  OptimizeImageGroups(m_Hierarchy.get());
  m_Hierarchy->Serialize();
}

namespace {

SVGTexturedEntity* onlyPicture(const SVGEntity& entity) {
  SVGEntity* child = entity.FirstChild();
  const bool isPicture =
      child && (child->GetSVGEntityType() == SVGEntityType_Image || child->GetSVGEntityType() == SVGEntityType_Panel);
  return isPicture && !child->NextSibling() ? static_cast<SVGTexturedEntity*>(child) : nullptr;
}

}  // namespace

// A group whose anchor holds a single picture holds the picture itself from then on.
void SVGResource::OptimizeAnchors(SVGEntity* first) {
  for (SVGEntity *entity = first, *next; entity; entity = next) {
    next = entity->NextSibling();
    SVGEntity* picture = onlyPicture(*entity);
    if (!picture) {
      OptimizeAnchors(entity->FirstChild());
    } else if (SVGEntity* group = entity->Parent(); group && group->GetSVGEntityType() == SVGEntityType_Group) {
      picture->SetAnchor(Vector2(entity->GetPosition()));
      static_cast<SVGGroup*>(group)->RemoveAnchor();
    }
  }
}

// A group of a single picture becomes that picture.
void SVGResource::OptimizeImageGroups(SVGEntity* first) {
  for (SVGEntity *entity = first, *next; entity; entity = next) {
    next = entity->NextSibling();
    SVGEntity* picture = onlyPicture(*entity);
    if (!picture) {
      OptimizeImageGroups(entity->FirstChild());
      continue;
    }
    SVGEntity* parent = entity->Parent();
    if (!parent || entity->GetSVGEntityType() != SVGEntityType_Group) continue;
    picture->SetPosition(entity->GetPosition());
    picture->SetColour(entity->GetColour());
    picture->SetRotation(entity->GetRotation());
    picture->SetScale(entity->GetScale());
    picture->SetVisible(entity->GetVisible());
    picture->SetName(entity->GetName());
    parent->AddChildAfter(*picture, entity);
    entity->Destroy();
  }
}

// ---- animations ----

void SVGResource::BindHierarchyToAnimation(SVGHierarchy& hierarchy, const SVGAnimationResource& animation) {
  if (!animation.HasBindings()) return;
  const auto& nodes = hierarchy.GetNodes();
  auto next = nodes.begin();
  for (int binding = 0; binding < animation.GetNumBindings(); binding++) {
    const auto found = std::find_if(next, nodes.end(), [&](const SVGEntity* node) {
      const SVGEntityType type = node->GetSVGEntityType();
      return (type == SVGEntityType_Group || type == SVGEntityType_Image) &&
             node->GetName() == animation.GetBinding(binding);
    });
    if (found == nodes.end()) continue;
    (*found)->SetAnimationId(BoundId(binding));
    next = found + 1;
  }
}
