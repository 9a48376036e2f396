/*
 * Builds a scene by walking an XML tree in document order. LoadUIT opens the document, ParseUIT
 * takes the canvas values from the root, and RecurseParseUIT picks a reader by element name; that
 * reader creates an entity, fills in its attributes and calls RecurseParseUIT for the children. A
 * malformed colour or corner list returns false, which passes up through all levels and ends the
 * loading, though entities read before it stay in the scene. Animations come last because they are
 * given the finished hierarchy.
 */
#include <algorithm>

#include "Kiv/SVG/animation/SVGAnimationResource.h"
#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/scene/SVGPath.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Numbers.h"
#include "engine/files/Xml.h"

// Reads the XML dialect that has one element for each entity and short attribute names.

namespace {

// Reads a colour such as "255 128 0".
std::optional<Colour> colourIn(std::string_view text) {
  // Parts after the third are ignored. Alpha is fixed at 1, since opacity has an attribute of its
  // own.
  const auto parts = splitAt(" ", text);
  int r = 0, g = 0, b = 0;
  if (parts.size() < 3 || !readNumber(parts[0], r) || !readNumber(parts[1], g) || !readNumber(parts[2], b))
    return std::nullopt;
  return Colour{float(r) / 255, float(g) / 255, float(b) / 255, 1};
}

// Reads the corners' width and height as fractions of the panel's size. Two further numbers must follow.
std::optional<Vector2> cornersIn(std::string_view split) {
  const auto parts = splitAt(",", split);
  if (parts.size() < 4 || !std::all_of(parts.begin(), parts.begin() + 4, numberIn)) return std::nullopt;
  return Vector2(*numberIn(parts[0]), *numberIn(parts[1]));
}

void alignUitText(const pugi::xml_node& element, SVGText& text) {
  // A missing or unknown word centres the text in that direction.
  const std::string_view across = textOf(element, "hAlign"), down = textOf(element, "vAlign");
  text.SetAlignment(across == "eLeft"    ? SVGTextAlignmentHorz_Left
                    : across == "eRight" ? SVGTextAlignmentHorz_Right
                                         : SVGTextAlignmentHorz_Centre);
  text.SetAlignment(down == "eTop"      ? SVGTextAlignmentVert_Top
                    : down == "eBottom" ? SVGTextAlignmentVert_Bottom
                                        : SVGTextAlignmentVert_Middle);
}

void setPhrase(const pugi::xml_node& element, SVGText& text) {
  const std::string_view tag = textOf(element, "textTag"), font = textOf(element, "font");
  // The text entity stays in the scene, but gets no dictionary, font or size here, and loading
  // goes on.
  if (tag.empty()) return Kiv::Debug::LogWarning("Failed to parse 'textTag' property from ", element.value());
  text.SetDictionary("Localization.xml");
  text.SetFont(font.empty() ? "NULL" : std::string(font));
  text.SetFontSize(numberOrZero(element, "fontSize", 32));
  text.SetTextTag(tag);
}

}  // namespace

bool SVGResource::LoadUIT(const std::string& fileName) {
  m_isUIT = true;
  pugi::xml_document document;
  if (!StartXmlScene(fileName, document)) {
    Kiv::Debug::LogError(" Could not load ", fileName);
    return false;
  }
  const Element root = document.document_element();
  if (!ParseUIT(root)) return false;
  // A scene without animations is complete at this point, and its animation resource stays null.
  if (!root.child("animations")) return true;
  m_SVGAnimationResource = std::make_unique<SVGAnimationResource>();
  // The document is destroyed when this function returns, so the animation resource must not keep
  // the pointer.
  return m_SVGAnimationResource->LoadUIT(fileName, m_Hierarchy.get(), &document);
}

bool SVGResource::ParseUIT(const Element& root) {
  const auto fill = WebToRgb(textOf(root, "fill"));
  if (!fill) return false;
  m_ClearColour = *fill;
  // The canvas size must be known before the entities are read, because ParseCoordinatesUIT falls
  // back on it for anchors.
  m_Width = float(xmlInt(root, "width"));
  m_Height = float(xmlInt(root, "height"));
  const bool isWhole = RecurseParseUIT(root, *m_Hierarchy);
  // This also runs after a failure, for the entities that were read until then.
  m_Hierarchy->Serialize();
  return isWhole;
}

bool SVGResource::RecurseParseUIT(const Element& element, SVGEntity& parent) const {
  using Reader = bool (SVGResource::*)(const Element&, SVGEntity&) const;
  // "rect" and "a" create no entity of their own: their children are attached to the current
  // parent. An element whose name is not listed is skipped together with its content.
  static constexpr std::pair<std::string_view, Reader> kReaders[] = {
      {"g", &SVGResource::ParseGroupUIT},   {"image", &SVGResource::ParseImageUIT},
      {"box9", &SVGResource::Parse9BoxUIT}, {"text", &SVGResource::ParseTextUIT},
      {"path", &SVGResource::ParsePathUIT}, {"rect", &SVGResource::RecurseParseUIT},
      {"a", &SVGResource::RecurseParseUIT}};
  for (const Element& child : element.children())
    for (const auto& [name, read] : kReaders)
      if (name == child.name() && !(this->*read)(child, parent)) return false;
  return true;
}

// ---- the entities ----

bool SVGResource::ParseGroupUIT(const Element& element, SVGEntity& parent) const {
  auto& group = parent.Create<SVGGroup>();
  // Children go under the group's anchor and not directly under the group, the arrangement that
  // OptimizeAnchors looks for.
  return ParseCommonUIT(element, group) && RecurseParseUIT(element, *group.GetAnchor());
}

bool SVGResource::ParseImageUIT(const Element& element, SVGEntity& parent) const {
  auto& image = parent.Create<SVGImage>();
  return ParseTextureUIT(element, image) && RecurseParseUIT(element, image);
}

bool SVGResource::Parse9BoxUIT(const Element& element, SVGEntity& parent) const {
  auto& panel = parent.Create<SVGPanel>();
  // This sets the panel's size, which the corners below are multiplied by, so it has to come
  // first.
  if (!ParseTextureUIT(element, panel)) return false;
  const std::string_view split = textOf(element, "split");
  Kiv::Debug::Assert(!split.empty(), "A panel without corners");
  // Without "split" the corners have no size, whereas a malformed list stops the reader.
  const auto corners = split.empty() ? Vector2(0) : cornersIn(split);
  if (!corners) return false;
  // A split that begins with 0.25,0.5 gives a panel of 200 by 80 corners of 50 by 40.
  panel.SetCornerSize(*corners * panel.GetSize());
  return RecurseParseUIT(element, panel);
}

bool SVGResource::ParsePathUIT(const Element& element, SVGEntity& parent) const {
  auto& path = parent.Create<SVGPath>();
  if (!ParseCommonUIT(element, path)) return false;
  // "0,0 100,50" gives two points. A point without exactly two parts is dropped, while an
  // unreadable coordinate counts as 0.
  for (const std::string_view point : splitAt(" ", textOf(element, "cp")))
    if (const auto parts = splitAt(",", point); parts.size() == 2)
      path.AddPoint({numberIn(parts[0]).value_or(0), numberIn(parts[1]).value_or(0), 0});
  const std::string file(textOf(element, "xlink:href"));
  // A path that names no texture gets the arrow, whose name does not pass through ExtractFilename.
  SetTextureFile(path, file.empty() ? "SVG/PNG/RightArrow.png" : ExtractFilename(file));
  return RecurseParseUIT(element, path);
}

bool SVGResource::ParseTextUIT(const Element& element, SVGEntity& parent) const {
  auto& text = parent.Create<SVGText>();
  if (!ParseCommonUIT(element, text)) return false;
  const Vector2 size(numberOrZero(element, "width", 1), numberOrZero(element, "height", 1));
  // The box and the fill take the anchor and the colour that ParseCommonUIT has just stored in the
  // entity, so they cannot be set earlier.
  text.SetTextBox(SVGTextBox_Wrap, text.GetAnchor(), size);
  text.SetFillColour(text.GetColour());
  if (const std::string_view written = textOf(element, "sc"); !written.empty()) {
    const auto stroke = colourIn(written);
    // A missing stroke colour leaves the text's default, but an unreadable one ends the loading.
    if (!stroke) return false;
    text.SetStrokeColour(*stroke);
  }
  alignUitText(element, text);
  setPhrase(element, text);
  return RecurseParseUIT(element, text);
}

// ---- common attributes ----

bool SVGResource::ParseTextureUIT(const Element& element, SVGEntity& entity) const {
  if (!ParseCommonUIT(element, entity)) return false;
  entity.SetSize(Vector2(numberOrZero(element, "width"), numberOrZero(element, "height")) * SVG_ANIM_OPTIMIZED_SCALE);
  SetTextureFile(entity, ExtractFilename(element.attribute("xlink:href").value()));
  return true;
}

bool SVGResource::ParseCommonUIT(const Element& element, SVGEntity& entity) const {
  ParseIdUIT(element, entity);
  ParseCoordinatesUIT(element, entity);
  return ParseStylesUIT(element, entity);
}

void SVGResource::ParseIdUIT(const Element& element, SVGEntity& entity) {
  const std::string_view id = textOf(element, "id");
  if (id.empty()) return;
  entity.SetName(id);
  entity.SetSVGSourceFormat(eUIT);
}

void SVGResource::ParseCoordinatesUIT(const Element& element, SVGEntity& entity) const {
  if (const auto x = numberOf(element, "dx")) entity.SetPositionX(*x);
  if (const auto y = numberOf(element, "dy")) entity.SetPositionY(*y);
  if (const auto scale = pairOf(element, "sx", "sy")) entity.SetScale(Vector4(*scale, 1, 0));
  if (const auto degrees = numberOf(element, "r")) entity.SetRotation(*degrees * kDegrees);
  // An element without a size of its own, such as a group, measures its anchor against the whole
  // canvas.
  const Vector2 size = pairOf(element, "width", "height").value_or(Vector2(m_Width, m_Height));
  // The file gives the anchor as a share of the size, and the entity takes it as a negative
  // offset: shares of 0.5 and 0.5 in a size of 200 by 100 give (-100, -50).
  if (const auto share = pairOf(element, "ax", "ay")) entity.SetAnchor(-*share * size);
}

bool SVGResource::ParseStylesUIT(const Element& element, SVGEntity& entity) {
  if (const std::string_view written = textOf(element, "c"); !written.empty()) {
    const auto tint = colourIn(written);
    // The entity already belongs to the scene when this fails, and it keeps the id and coordinates
    // set before.
    if (!tint) return false;
    entity.SetColour(*tint);
  }
  // Opacity follows the colour, because the colour from colourIn brings an alpha of 1 with it.
  if (const auto opacity = numberOf(element, "o")) entity.SetOpacity(*opacity);
  return true;
}
