/*
 * Chooses the loader for a scene file and holds the steps that the formats share. Load prefers a
 * binary .aeb file and otherwise goes by the extension to one of the two XML readers; StartScene
 * empties the resource before new entities arrive. Later steps work on the finished hierarchy:
 * Optimize merges groups with their single images, and BindHierarchyToAnimation matches nodes to
 * an animation's bindings by name and order. Optimize destroys groups, so pointers to entities
 * that were taken before it may dangle afterwards.
 */
#include "Kiv/SVG/formats/SVGResource.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/Aeb.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/scene/SVGTexturedEntity.h"
#include "core/framework/config/EngineConfig.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"

namespace {

std::string upperCase(std::string_view text) {
  std::string upper;
  // The cast is needed because toupper is undefined for negative values, which a signed char has
  // above 127.
  for (const char letter : text) upper += char(std::toupper(static_cast<unsigned char>(letter)));
  return upper;
}

bool isImageOrPanel(const SVGEntity& entity) {
  return entity.GetSVGEntityType() == SVGEntityType_Image || entity.GetSVGEntityType() == SVGEntityType_Panel;
}

// Returns the only child if it is an image or a panel, else null.
SVGEntity* onlyImageIn(const SVGEntity& entity) {
  SVGEntity* child = entity.FirstChild();
  return child && isImageOrPanel(*child) && !child->NextSibling() ? child : nullptr;
}

SVGGroup* asGroup(SVGEntity* entity) {
  return entity && entity->GetSVGEntityType() == SVGEntityType_Group ? static_cast<SVGGroup*>(entity) : nullptr;
}

}  // namespace

SVGResource::SVGResource() : m_Hierarchy(std::make_unique<SVGHierarchy>()) {}
// Members are destroyed in reverse order of declaration, so the hierarchy goes before the string
// table that holds its entities' names.
SVGResource::~SVGResource() = default;

// ---- loading ----

bool SVGResource::Load(const std::string& fileName) {
  Kiv::Debug::Log("Load:", fileName);
  SVGMetrics::BeginLoadTimer();
  // Cuts at the first dot, so "menu.uit.xml" looks for "SVG/menu.aeb".
  const std::string stem = "SVG/" + fileName.substr(0, fileName.find('.'));
  bool isLoaded = false;
  if (const auto bytes = Resources::LoadBytes(Kiv::EngineConfig::ASSET_MANAGER_ROOT + stem + ".aeb")) {
    m_isUIT = true;
    isLoaded = ParseAEB(*bytes);
  } else {
    // This looks at the part from the last dot on, in any case of letters. A name without a dot is
    // searched as a whole.
    const bool isUIT = upperCase(ExtractFileExtension(fileName)).find("UIT") != std::string::npos;
    isLoaded = isUIT ? LoadUIT(fileName) : LoadSVG(fileName);
  }
  if (!isLoaded) logError("No readable scene: " + fileName);
  SVGMetrics::EndLoadTimer();
  return isLoaded;
}

void SVGResource::UnLoad() {
  if (m_SVGAnimationResource) m_SVGAnimationResource->UnLoad();
}

void SVGResource::StartScene(float width, float height) {
  m_Width = width;
  m_Height = height;
  // Replacing the hierarchy destroys the old entities. Texture substitutions are kept, since they
  // are meant for later loads.
  m_Hierarchy = std::make_unique<SVGHierarchy>();
  m_SVGAnimationResource = nullptr;
}

// readXml refuses documents that are nested too deeply, so the readers of both dialects may recurse.
bool SVGResource::StartXmlScene(const std::string& fileName, pugi::xml_document& document) {
  m_Name = "SVG/" + fileName;
  StartScene(0, 0);
  return loadXmlAsset(m_Name, document);
}

void SVGResource::SetTextureFile(SVGEntity& entity, std::string_view fileName) const {
  // The cast below is valid for these three types only, so other entities are left alone.
  if (!isImageOrPanel(entity) && entity.GetSVGEntityType() != SVGEntityType_Path) return;
  const auto other = m_vTextureSubstitutions.find(fileName);
  static_cast<SVGTexturedEntity&>(entity).SetTexture(other == m_vTextureSubstitutions.end() ? fileName : other->second);
}

// ---- names and colours in files ----

std::string_view SVGResource::ExtractFileExtension(std::string_view fileName) {
  const size_t dot = fileName.rfind('.');
  return dot == fileName.npos ? fileName : fileName.substr(dot);
}

std::string SVGResource::ExtractFilename(std::string fileName) {
  std::replace(fileName.begin(), fileName.end(), '\\', '/');
  if (const size_t folder = fileName.rfind("PNG/"); folder != fileName.npos) return fileName.substr(folder);
  const size_t slash = fileName.rfind('/');
  return "PNG/" + (slash == 0 || slash == fileName.npos ? fileName : fileName.substr(slash + 1));
}

int SVGResource::HexToDec(std::string_view digits) {
  int value = 0;
  // "fF" gives 15 * 16 + 15 = 255, a single "7" gives 7 and an empty text 0. The digits are not
  // checked, so the caller must pass hexadecimal ones.
  for (const char digit : upperCase(digits.substr(0, 2)))
    value = value * 16 + (digit >= '0' && digit <= '9' ? digit - '0' : digit - 'A' + 10);
  return value;
}

std::optional<Colour> SVGResource::WebToRgb(std::string_view colour) {
  if (!colour.starts_with('#')) return Colour();
  const std::string_view digits = colour.substr(0, colour.find(';')).substr(1);
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  // The whole text must be consumed. Stray letters, an empty number and a value above 32 bits all
  // end here.
  if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
  const auto part = [value](int shift) { return float(value >> shift & 255) / 255; };
  // "#FF8000" has no alpha digits and gives red 1, green 128 / 255, blue 0 and alpha 1.
  if (digits.size() < 8) return Colour{part(16), part(8), part(0), 1};
  return Colour{part(24), part(16), part(8), part(0)};
}

// ---- clean-up of SVG scenes ----

void SVGResource::Optimize() {
  // Anchors go first: once an image has taken the place of its group's anchor, the group itself
  // may hold a single image and can be collapsed by the second pass.
  OptimizeAnchors(m_Hierarchy.get());
  OptimizeImageGroups(m_Hierarchy.get());
  m_Hierarchy->Serialize();
}

// When a group's anchor holds a single image, the image replaces the anchor.
void SVGResource::OptimizeAnchors(SVGEntity* first) {
  for (SVGEntity *entity = first, *next; entity; entity = next) {
    // The sibling is fetched now because the entity may leave the tree below.
    next = entity->NextSibling();
    SVGEntity* image = onlyImageIn(*entity);
    if (!image) {
      OptimizeAnchors(entity->FirstChild());
    } else if (SVGGroup* group = asGroup(entity->Parent()); group && group->GetAnchor() == entity) {
      // The anchor's position has to be passed on before RemoveAnchor takes the anchor away.
      image->ApplyAnchorOffset(Vector2(entity->GetPosition()));
      group->RemoveAnchor();
    }
  }
}

// Collapses each group that holds a single image into that image.
void SVGResource::OptimizeImageGroups(SVGEntity* first) {
  for (SVGEntity *entity = first, *next; entity; entity = next) {
    next = entity->NextSibling();
    SVGEntity* image = onlyImageIn(*entity);
    if (!image) {
      OptimizeImageGroups(entity->FirstChild());
      continue;
    }
    SVGEntity* parent = entity->Parent();
    const SVGGroup* group = asGroup(entity);
    // The hierarchy itself, with which the pass starts, is not to be collapsed, hence the test for
    // a parent. A group with a shadow stays because the shadow is not among the values copied
    // below.
    if (!parent || !group || group->HasShadow()) continue;
    if (image->GetName() != group->GetName())
      Kiv::Debug::LogError("SVGImage ", image->GetName(), " does not have same name as parent SVGGroup ",
                           group->GetName(), "\n");
    // The group's values overwrite the image's own and are not combined with them: a group at (10,
    // 20) puts its image at (10, 20) wherever the image was inside it.
    image->SetPosition(entity->GetPosition());
    image->SetColour(entity->GetColour());
    image->SetRotation(entity->GetRotation());
    image->SetScale(entity->GetScale());
    image->SetVisible(entity->GetVisible());
    image->SetName(entity->GetName());
    // The image takes the group's place among the siblings before the group is destroyed, which
    // keeps the drawing order of the scene's entities.
    parent->AddChildAfter(*image, entity);
    entity->Destroy();
  }
}

// ---- animations ----

void SVGResource::BindHierarchyToAnimation(SVGHierarchy& hierarchy, const SVGAnimationResource& animation) {
  if (!animation.HasBindings()) return;
  const auto& nodes = hierarchy.GetNodes();
  auto next = nodes.begin();
  for (int binding = 0; binding < animation.GetNumBindings(); binding++) {
    // The search resumes behind the last match, so repeated names are told apart by order: for
    // nodes A, B, A the bindings A, A get the first and the third node.
    const auto found = std::find_if(next, nodes.end(), [&](const SVGEntity* node) {
      const SVGEntityType type = node->GetSVGEntityType();
      return (type == SVGEntityType_Group || type == SVGEntityType_Image) &&
             node->GetName() == animation.GetBinding(binding);
    });
    // A binding without a match is skipped and leaves the search position as it was, so the next
    // one can still match.
    if (found == nodes.end()) continue;
    (*found)->SetAnimationId(BoundId(binding));
    next = found + 1;
  }
}
