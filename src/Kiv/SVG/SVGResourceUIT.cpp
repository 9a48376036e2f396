/*
 * Turns the elements of this dialect into entities by walking the document depth first, each
 * element adding to the parent it is given. ParseUIT sets the scene's size before the walk,
 * because elements without a size of their own measure their anchor by it. Animations are read
 * last, when the tree is complete.
 */
#include "Kiv/SVG/SVGAnimationResource.h"
#include "Kiv/SVG/SVGImage.h"
#include "Kiv/SVG/SVGPanel.h"
#include "Kiv/SVG/SVGPath.h"
#include "Kiv/SVG/SVGResource.h"
#include "Kiv/SVG/XmlValues.h"
#include "core/framework/Debug.h"
#include "engine/base/Numbers.h"
#include "engine/files/Xml.h"

// The XML dialect with an element for every entity and short names for its values.

namespace {

using Node = pugi::xml_node;

// "255 128 0"
std::optional<Colour> colour(const Node& node, const char* name) {
  // Three whole numbers are needed and further ones are ignored: "255 128 0" gives 1, about .5 and
  // 0. Otherwise there is no value, and the entity keeps the colour it has.
  const auto parts = splitAt(" ", node.attribute(name).value());
  int r = 0, g = 0, b = 0;
  if (parts.size() < 3 || !readNumber(parts[0], r) || !readNumber(parts[1], g) || !readNumber(parts[2], b))
    return std::nullopt;
  return Colour{float(r) / 255, float(g) / 255, float(b) / 255, 1};
}

class SceneReader {
 public:
  explicit SceneReader(const SVGResource& resource) : m_resource(resource) {}

  void ReadChildren(const Node& element, SVGEntity& parent) {
    constexpr int kDeepest = 100;
    // Bounds the recursion: whatever is nested deeper is left out, without failing the scene.
    if (m_depth >= kDeepest) return;
    m_depth++;
    for (const Node& node : element.children()) Read(node, parent);
    m_depth--;
  }

 private:
  void Read(const Node& node, SVGEntity& parent) {
    const std::string_view name = node.name();
    // These make no entity, and their children hang directly in the parent.
    if (name == "rect" || name == "a") return ReadChildren(node, parent);
    if (name == "g") {
      auto& group = parent.Create<SVGGroup>();
      ReadCommon(node, group);
      // Children go under the group's anchor rather than the group itself, so the anchor's offset
      // moves them all.
      return ReadChildren(node, *group.GetAnchor());
    }
    SVGEntity* entity = name == "image"  ? ReadPicture(node, parent.Create<SVGImage>())
                        : name == "box9" ? ReadPanel(node, parent.Create<SVGPanel>())
                        : name == "path" ? ReadPath(node, parent.Create<SVGPath>())
                        : name == "text" ? ReadText(node, parent.Create<SVGText>())
                                         : nullptr;
    // Unknown elements are dropped with everything inside them. That includes "animations", which
    // ParseUIT handles on its own.
    if (entity) ReadChildren(node, *entity);
  }

  void ReadCommon(const Node& node, SVGEntity& entity) {
    if (const std::string_view id = node.attribute("id").value(); !id.empty()) {
      entity.SetName(id);
      entity.SetSVGSourceFormat(eUIT);
    }
    if (const auto x = numberOf(node, "dx")) entity.SetPositionX(*x);
    if (const auto y = numberOf(node, "dy")) entity.SetPositionY(*y);
    if (const auto scale = pairOf(node, "sx", "sy")) entity.SetScale(Vector4(*scale, 1, 0));
    if (const auto degrees = numberOf(node, "r")) entity.SetRotation(*degrees * kDegrees);
    const Vector2 size =
        pairOf(node, "width", "height").value_or(Vector2(m_resource.GetWidth(), m_resource.GetHeight()));
    // The anchor is a share of the size, turned negative: .5 and .5 of 200 by 100 give (-100,
    // -50), which puts the middle of the entity on its position.
    if (const auto share = pairOf(node, "ax", "ay")) entity.SetAnchor(-*share * size);
    if (const auto tint = colour(node, "c")) entity.SetColour(*tint);
    if (const auto opacity = numberOf(node, "o")) entity.SetOpacity(*opacity);
  }

  SVGEntity* ReadPicture(const Node& node, SVGTexturedEntity& entity) {
    ReadCommon(node, entity);
    // The size has to be set before the picture, since a panel notes its size when it first gets
    // one by name.
    entity.SetSize({numberOf(node, "width").value_or(0), numberOf(node, "height").value_or(0)});
    m_resource.SetTextureFile(entity, ExtractFilename(node.attribute("xlink:href").value()));
    return &entity;
  }

  SVGEntity* ReadPanel(const Node& node, SVGPanel& panel) {
    ReadPicture(node, panel);
    // Four parts are required, but only the first two count, as shares of the panel: .25 and .25
    // of 200 by 100 make corners of 50 by 25.
    const auto corners = splitAt(",", node.attribute("split").value());
    float x = 0, y = 0;
    const bool isSplit = corners.size() >= 4 && readNumber(corners[0], x) && readNumber(corners[1], y);
    Kiv::Debug::Assert(isSplit, "A panel without corners");
    // Without a split the corners stay 0, and the middle part of the picture fills the whole
    // panel.
    if (isSplit) panel.SetCornerSize(Vector2(x, y) * panel.GetSize());
    return &panel;
  }

  SVGEntity* ReadPath(const Node& node, SVGPath& path) {
    ReadCommon(node, path);
    for (std::string_view point : splitAt(" ", node.attribute("cp").value())) {
      const auto parts = splitAt(",", point);
      float x = 0, y = 0;
      // Passes over pieces that are not an "x,y" pair.
      if (parts.size() != 2) continue;
      readNumber(parts[0], x);
      readNumber(parts[1], y);
      path.AddPoint({x, y, 0});
    }
    const std::string file = node.attribute("xlink:href").value();
    // A path draws nothing without a picture, so one that names none gets the arrow.
    m_resource.SetTextureFile(path, file.empty() ? "SVG/PNG/RightArrow.png" : ExtractFilename(file));
    return &path;
  }

  SVGEntity* ReadText(const Node& node, SVGText& text) {
    ReadCommon(node, text);
    text.SetSVGSourceFormat(eUIT);
    // The box starts at the anchor and the fill below takes the entity's colour, so ReadCommon has
    // to run first.
    text.SetTextBox(SVGTextBox_Wrap, text.GetAnchor(), {xmlFloat(node, "width", 1), xmlFloat(node, "height", 1)});
    text.SetFillColour(text.GetColour());
    if (const auto stroke = colour(node, "sc")) text.SetStrokeColour(*stroke);
    const std::string_view across = node.attribute("hAlign").value(), down = node.attribute("vAlign").value();
    // Any other word, or none, centres the text, in both directions.
    text.SetAlignment(across == "eLeft"    ? SVGTextAlignmentHorz_Left
                      : across == "eRight" ? SVGTextAlignmentHorz_Right
                                           : SVGTextAlignmentHorz_Centre);
    text.SetAlignment(down == "eTop"      ? SVGTextAlignmentVert_Top
                      : down == "eBottom" ? SVGTextAlignmentVert_Bottom
                                          : SVGTextAlignmentVert_Middle);
    const std::string_view tag = node.attribute("textTag").value();
    // A text without a tag stays in the tree with its box, colours and alignment, but gets no font
    // or words.
    if (tag.empty()) {
      Kiv::Debug::LogWarning("Failed to parse 'textTag' property from ", node.value());
      return &text;
    }
    text.SetDictionary("Localization.xml");
    text.SetFont(node.attribute("font").as_string("NULL"));
    text.SetFontSize(xmlFloat(node, "fontSize", 32));
    text.SetTextTag(tag);
    return &text;
  }

  const SVGResource& m_resource;
  int m_depth = 0;
};

}  // namespace

bool SVGResource::ParseUIT(const pugi::xml_node& root) {
  if (!root) return false;
  m_ClearColour = WebToRgb(root.attribute("fill").value());
  // Replaces the hierarchy, so it must come before the reader, which is given a reference into the
  // new one.
  StartScene(float(xmlInt(root, "width")), float(xmlInt(root, "height")));
  SceneReader(*this).ReadChildren(root, *m_Hierarchy);
  m_Hierarchy->Serialize();
  // The animations get the hierarchy after it has been serialized, together with the whole root
  // and not just their own element.
  if (root.child("animations")) {
    m_SVGAnimationResource = std::make_unique<SVGAnimationResource>();
    m_SVGAnimationResource->ParseUIT(root, m_Hierarchy.get());
  }
  return true;
}
