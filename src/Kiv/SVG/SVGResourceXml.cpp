/*
 * Builds a scene from SVG elements in document order and then simplifies the tree. The reader
 * carries one piece of state from element to element: the latest rectangle, which gives the texts
 * after it their room. Values can come from an attribute or from the style text, and which of them
 * wins differs from value to value. Parse starts the scene, runs the reader and leaves the
 * flattening and serializing to Optimize.
 */
#include <algorithm>
#include <cctype>
#include <string>
#include <vector>

#include "Kiv/SVG/SVGHitBox.h"
#include "Kiv/SVG/SVGImage.h"
#include "Kiv/SVG/SVGPanel.h"
#include "Kiv/SVG/SVGResource.h"
#include "core/framework/XMLHelper.h"
#include "engine/base/Numbers.h"
#include "engine/files/Xml.h"

// Scenes that were drawn in a drawing program and saved as SVG. Beginnings of ids tell what a shape is for: "9box:" a
// panel, "HitBox" and "ClipBox", "TextBox" and "TextFit" the room of the texts that follow.

namespace {

using Node = pugi::xml_node;

// The value of a property in "name:value;name:value"; "" when it is not there.
std::string_view property(std::string_view style, std::string_view name) {
  // The name is given with its colon, and its last occurrence counts: "fill:" in
  // "fill:#FF0000;opacity:.5" gives "#FF0000". The result points into the style text and must not
  // outlive it.
  const size_t at = style.rfind(name);
  if (at == style.npos) return {};
  style.remove_prefix(at + name.size());
  return style.substr(0, style.find(';'));
}

float numberIn(std::string_view text, float otherwise = 0) {
  // The fallback is also the target, so it is returned unless a number is written over it.
  readNumber(text, otherwise);
  return otherwise;
}

// One function of a transform with its numbers.
struct Motion {
  std::string name;
  std::vector<float> numbers;
  float Get(size_t index, float otherwise) const { return index < numbers.size() ? numbers[index] : otherwise; }
};

// All functions but for what stands behind the last blank.
std::vector<Motion> readMotions(std::string_view text) {
  std::vector<Motion> motions;
  for (size_t open; (open = text.find('(')) != text.npos;) {
    const size_t close = text.find(')', open);
    // A function counts only if a blank follows somewhere behind it. "translate(1,2) rotate(30)"
    // gives just the translate; with a blank at the end it gives both.
    if (close == text.npos || text.find(' ', close) == text.npos) break;
    // The name starts behind the last blank before the bracket. Without one, npos + 1 is 0, the
    // start of the text.
    const std::string_view name = text.substr(text.rfind(' ', open) + 1);
    Motion motion{std::string(name.substr(0, name.find('('))), {}};
    std::string numbers(text.substr(open + 1, close - open - 1));
    // Commas and blanks separate alike. The empty piece that "10, 20" leaves between them is
    // skipped below.
    std::replace(numbers.begin(), numbers.end(), ',', ' ');
    for (size_t at = 0, end; at < numbers.size(); at = end + 1) {
      end = std::min(numbers.find(' ', at), numbers.size());
      float value = 0;
      if (end > at && readNumber(std::string_view(numbers).substr(at, end - at), value))
        motion.numbers.push_back(value);
    }
    motions.push_back(std::move(motion));
    text.remove_prefix(close + 1);
  }
  return motions;
}

class SceneReader {
 public:
  explicit SceneReader(const SVGResource& resource) : m_resource(resource) {}

  void ReadChildren(const Node& element, SVGEntity& parent) {
    constexpr int kDeepest = 100;
    // Limits the recursion; deeper elements are left out and the scene still loads.
    if (m_depth >= kDeepest) return;
    m_depth++;
    for (const Node& node : element.children()) {
      const std::string_view name = node.name();
      // Unknown elements are looked through for known ones, while "a" is skipped with all it
      // contains. Children of images and rectangles are not read, and ReadText sees to its own.
      if (name == "g")
        ReadGroup(node, parent);
      else if (name == "image")
        ReadImage(node, parent);
      else if (name == "rect")
        ReadRect(node, parent);
      else if (name == "text")
        ReadText(node, parent);
      else if (name != "a")
        ReadChildren(node, parent);
    }
    m_depth--;
  }

 private:
  struct TextBox {
    SVGTextBoxType type = SVGTextBox_None;
    Vector2 origin{0}, size{0};
  };

  void ReadGroup(const Node& node, SVGEntity& parent) {
    // A group without an id, or with an anchor attribute, makes no entity. Its children go to the
    // parent, and the current text box stays in force for them.
    if (!*node.attribute("id").value() || *node.attribute("anchor").value()) {
      // It only moves what hangs in the group round it.
      if (SVGGroup* group = parent.GetParentGroup()) ReadPlace(node, *group->GetAnchor());
      return ReadChildren(node, parent);
    }
    // A box from outside does not reach into a named group. Nothing restores it afterwards, so
    // texts behind the group use what was last set inside.
    m_textBox = {};
    auto& group = parent.Create<SVGGroup>();
    ReadCommon(node, group);
    ReadChildren(node, *group.GetAnchor());
  }

  void ReadImage(const Node& node, SVGEntity& parent) {
    const std::string file = ExtractFilename(node.attribute("xlink:href").value());
    // Such an entry is no picture, so it is left out before an entity is created.
    if (file.find(".wav") != file.npos) return;
    std::string id = node.attribute("id").value();
    // Only the test ignores case, so "9Box:frame" is a panel too. ReadCommon takes the name from
    // the node as it was written.
    std::transform(id.begin(), id.end(), id.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    const bool isPanel = id.starts_with("9box:");
    SVGTexturedEntity& entity =
        isPanel ? static_cast<SVGTexturedEntity&>(parent.Create<SVGPanel>()) : parent.Create<SVGImage>();
    ReadCommon(node, entity);
    // Must come before the picture: the panel notes this size on its first SetTexture, and the
    // corners below are a third of it. A panel of 120 by 60 gets corners of about 40 by 20.
    entity.SetSize({xmlFloat(node, "width"), xmlFloat(node, "height")});
    m_resource.SetTextureFile(entity, file);
    if (isPanel) {
      auto& panel = static_cast<SVGPanel&>(entity);
      panel.SetCornerSize(panel.GetTextureSize() * .333f);
    }
  }

  void ReadRect(const Node& node, SVGEntity& parent) {
    // Every rectangle replaces the place and size, even one that becomes a hit box. The type
    // changes only with "TextBox" or "TextFit" and otherwise stays as it was.
    m_textBox.origin = {xmlFloat(node, "x"), xmlFloat(node, "y")};
    m_textBox.size = {xmlFloat(node, "width"), xmlFloat(node, "height")};
    const std::string_view id = node.attribute("id").value();
    if (id.starts_with("TextBox")) m_textBox.type = SVGTextBox_Wrap;
    if (id.starts_with("TextFit")) m_textBox.type = SVGTextBox_Fit;
    const bool isClipBox = id.starts_with("ClipBox");
    // Only these two kinds become entities. Their ids are matched with exact case, unlike those of
    // panels.
    if (!isClipBox && !id.starts_with("HitBox")) return;
    auto& box = parent.Create<SVGHitBox>();
    box.SetName(id);
    if (isClipBox) box.SetClipBox(true, true);
    ReadPlace(node, box);
    box.SetSize(m_textBox.size);
  }

  void ReadText(const Node& node, SVGEntity& parent) {
    auto& text = parent.Create<SVGText>();
    ReadCommon(node, text);
    text.SetTextBox(m_textBox.type, m_textBox.origin, m_textBox.size);

    const std::string_view style = node.attribute("style").value();
    // The style goes before the attribute, and its properties are tried in the given order, so
    // "text-align:" beats "text-anchor:".
    const auto read = [&](const char* attribute, std::initializer_list<const char*> properties) {
      for (const char* name : properties)
        if (const auto value = property(style, name); !value.empty()) return std::string(value);
      return std::string(node.attribute(attribute).value());
    };
    const float size = xmlFloat(node, "font-size", 0);
    const std::string_view styleSize = property(style, "font-size:");
    const std::string across = read("text-anchor", {"text-align:", "text-anchor:"});
    const std::string down = read("text-vertical", {"text-vertical:"});
    const auto isMiddle = [](std::string_view word) { return word == "center" || word == "middle"; };
    if (const auto stroke = property(style, "stroke:"); !stroke.empty())
      text.SetStrokeColour(SVGResource::WebToRgb(stroke));
    if (const auto fill = property(style, "fill:"); !fill.empty()) text.SetFillColour(SVGResource::WebToRgb(fill));
    text.SetDictionary("Localization.xml");
    text.SetFont(read("font-family", {"font-family:"}));
    // The style's size comes first, with "px" cut off, then the attribute, then 32:
    // "font-size:24px" gives 24.
    text.SetFontSize(numberIn(styleSize.substr(0, styleSize.find("px")), size == 0 ? 32 : size));
    text.SetAlignment(isMiddle(down) ? SVGTextAlignmentVert_Middle : SVGTextAlignmentVert_Top);
    // Texts start at the left and the top unless told otherwise, where the other XML dialect
    // centres them.
    text.SetAlignment(isMiddle(across)                       ? SVGTextAlignmentHorz_Centre
                      : across == "end" || across == "right" ? SVGTextAlignmentHorz_Right
                                                             : SVGTextAlignmentHorz_Left);
    text.SetTextTag(XMLHelper::GetInnerText(node).value_or(""));
    // Its parts can be found and moved, but show nothing: the whole already has their words.
    for (const Node& part : node.children("tspan")) ReadCommon(part, parent.Create<SVGText>());
  }

  void ReadCommon(const Node& node, SVGEntity& entity) {
    entity.SetName(node.attribute("id").value());
    ReadPlace(node, entity);
    if (const auto fill = property(node.attribute("style").value(), "fill:"); !fill.empty())
      entity.SetColour(SVGResource::WebToRgb(fill));
    // Comes after the style, so the attribute wins when both give a fill.
    if (const std::string_view fill = node.attribute("fill").value(); !fill.empty())
      entity.SetColour(SVGResource::WebToRgb(fill));
    const float styled = numberIn(property(node.attribute("style").value(), "opacity:"));
    // The attribute goes before the style's value, and 0 counts as not given.
    if (const float opacity = xmlFloat(node, "opacity", styled); opacity != 0) entity.SetOpacity(opacity);
    if (node.attribute("visibility").value() == std::string_view("hidden")) entity.SetVisible(false);
  }

  // A transform replaces the place. Moves behind a turn do not count.
  static void ReadPlace(const Node& node, SVGEntity& entity) {
    // A coordinate of 0 leaves the position as it is, which matters when an unnamed group acts on
    // an anchor that has already been placed.
    if (const float x = xmlFloat(node, "x"); x != 0) entity.SetPositionX(x);
    if (const float y = xmlFloat(node, "y"); y != 0) entity.SetPositionY(y);
    const std::string_view transform = node.attribute("transform").value();
    if (transform.empty()) return;
    Vector2 moved(0);
    bool isTurned = false;
    // "translate(10,5) rotate(30) translate(3,0) " ends at (10, 5), turned by 30 degrees. Further
    // moves before a turn would add up, while of several scales the last one holds.
    for (const Motion& motion : readMotions(transform)) {
      if (motion.name == "translate" && !isTurned) moved += Vector2(motion.Get(0, 0), motion.Get(1, 0));
      if (motion.name == "scale") entity.SetScale(Vector4(motion.Get(0, 1), motion.Get(1, 1), 1, 1));
      if (motion.name != "rotate") continue;
      isTurned = true;
      // A turn with a centre has three numbers. It sets no angle, but still ends the counting of
      // moves.
      if (motion.numbers.size() == 1) entity.SetRotation(motion.numbers[0] * kDegrees);
    }
    // Set even when nothing moved, so a transform that only scales puts the entity at (0, 0)
    // whatever x and y say.
    entity.SetPosition(Vector4(moved, 0, 0));
  }

  const SVGResource& m_resource;
  TextBox m_textBox;
  int m_depth = 0;
};

}  // namespace

bool SVGResource::Parse(const pugi::xml_node& root) {
  if (!root) return false;
  StartScene(float(xmlInt(root, "width")), float(xmlInt(root, "height")));
  SceneReader(*this).ReadChildren(root, *m_Hierarchy);
  // Runs when all entities exist, as it judges a group by whether it has a single child. It may
  // destroy groups, so no pointer to one should be kept from the reading.
  Optimize();
  return true;
}
