/*
 * Loads a scene from disk into a tree of entities and offers what its parsers and users share:
 * picture names, colours and the link to animations. Loading tries the binary file first and turns
 * to XML only if there is none. Scenes from SVG files then go through two passes that take out
 * needless groups and anchors.
 */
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
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

// GetHierarchy dereferences this pointer, so a hierarchy has to exist even before anything is
// loaded.
SVGResource::SVGResource() : m_Hierarchy(std::make_unique<SVGHierarchy>()) {}
SVGResource::~SVGResource() = default;

// The old hierarchy is destroyed here, so a parser has to call this before it creates its first
// entity.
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
  // The name is cut at its first dot, so "menu.v2.svg" looks for "menu.aeb". If that file exists
  // but cannot be parsed, the XML is not tried and loading fails.
  if (const auto bytes = Resources::LoadBytes(root + m_Name.substr(0, m_Name.find('.')) + ".aeb")) {
    m_isUIT = true;
    isLoaded = ParseAEB(*bytes);
  } else if (const auto text = Resources::LoadText(root + m_Name)) {
    // Without a dot `rfind` gives npos, which the minimum turns into an empty ending, and the file
    // is read as SVG.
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
  // A panel needs its own SetTexture, which notes the panel's size before the picture loads.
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
  // All digits must be used up: a stray letter or a value beyond 32 bits gives the default colour.
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (error != std::errc() || end != digits.data() + digits.size()) return {};
  const auto part = [value](int shift) { return float(value >> shift & 255) / 255; };
  // "#FF8000" gives 1, about .5, 0 and full alpha.
  if (digits.size() < 8) return {part(16), part(8), part(0), 1};
  return {part(24), part(16), part(8), part(0)};
}

// ---- after an SVG file ----

void SVGResource::Optimize() {
  // The order matters: once an anchor is gone, its group holds the picture directly, and the
  // second pass can replace that group. Serialize follows when the tree has its final shape.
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
    // Read in advance, because the entity may be gone from the tree at the end of this round.
    next = entity->NextSibling();
    SVGEntity* picture = onlyPicture(*entity);
    if (!picture) {
      OptimizeAnchors(entity->FirstChild());
    } else if (SVGEntity* group = entity->Parent(); group && group->GetSVGEntityType() == SVGEntityType_Group) {
      // The anchor's offset would be lost with it, so the picture takes it over as its own.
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
    // The group's values overwrite the picture's, including the name, by which it is found from
    // now on. Its anchor stays as the first pass left it.
    picture->SetPosition(entity->GetPosition());
    picture->SetColour(entity->GetColour());
    picture->SetRotation(entity->GetRotation());
    picture->SetScale(entity->GetScale());
    picture->SetVisible(entity->GetVisible());
    picture->SetName(entity->GetName());
    // The picture takes the group's place among its siblings, and has to leave the group before
    // that is destroyed.
    parent->AddChildAfter(*picture, entity);
    entity->Destroy();
  }
}

// ---- animations ----

void SVGResource::BindHierarchyToAnimation(SVGHierarchy& hierarchy, const SVGAnimationResource& animation) {
  if (!animation.HasBindings()) return;
  const auto& nodes = hierarchy.GetNodes();
  auto next = nodes.begin();
  // Each search starts behind the last hit, so equal names bind to different nodes: nodes A, B, A
  // with bindings A, A mark the first and the third. A binding without a node is skipped and does
  // not move the start.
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
