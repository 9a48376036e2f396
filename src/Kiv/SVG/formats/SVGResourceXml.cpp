/*
 * Walks an SVG document and builds the matching tree of groups, images, panels, hit boxes and
 * texts below m_Hierarchy. LoadSVG opens the document, Parse reads its size, and RecurseParse
 * hands the elements it knows to their own methods, which create entities and fill in name,
 * coordinates and styles. Elements are read in document order, which matters because ParseRect
 * leaves a text box in members that ParseText picks up later. A malformed colour or transform
 * makes a step return false, and that result travels up and ends the walk. Optimize runs only
 * after a complete parse.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "Kiv/SVG/formats/SVGResource.h"
#include "Kiv/SVG/formats/XmlValues.h"
#include "Kiv/SVG/scene/SVGHitBox.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "core/framework/data/XMLHelper.h"
#include "engine/files/Xml.h"

// Reads scenes that a drawing program saved as SVG. The prefix of an id gives a shape its role: "9box:" makes a panel,
// "HitBox" and "ClipBox" make such a box, and "TextBox" and "TextFit" set the text box of the texts that follow.

namespace {

// Returns the last value of a property in "name:value;name:value", or "" when the property is missing.
std::string_view property(std::string_view style, std::string_view name) {
  // The result is a view into the style, so it is valid only as long as the document lives.
  // Callers pass the name with its colon, which keeps "fill:" from matching "fill-opacity:0.5".
  std::string_view value;
  for (std::string_view entry : splitAt(";", style)) {
    // Skips the blanks that may follow a semicolon. An empty or blank entry makes the search
    // return npos, and the minimum keeps remove_prefix within the entry.
    entry.remove_prefix(std::min(entry.find_first_not_of(' '), entry.size()));
    if (entry.starts_with(name)) value = entry.substr(name.size());
  }
  return value;
}

// One function of a transform, such as "translate(10 20)".
struct TransformFunction {
  std::string_view name;
  std::vector<std::string_view> values;
  // Searches instead of comparing, because the name of a later function still has the separator
  // before it: in "translate(1 2) rotate(30) " the second name is " rotate".
  bool Is(std::string_view keyword) const { return name.find(keyword) != name.npos; }
  float Get(size_t index, float otherwise) const {
    // The fallback serves both a missing value and one that is not a number, so "translate(10)"
    // gives 10 for index 0 and the fallback for index 1.
    return index < values.size() ? numberIn(values[index]).value_or(otherwise) : otherwise;
  }
};

// Returns all functions that are followed by a space, or nothing when a parenthesis is missing.
std::optional<std::vector<TransformFunction>> parseTransform(std::string_view text) {
  std::vector<TransformFunction> functions;
  for (size_t open; (open = text.find('(')) != text.npos;) {
    const size_t close = text.find(')', open);
    // This is the only failure. An empty list is a valid result and means that there is nothing to
    // apply.
    if (close == text.npos) return std::nullopt;
    if (text.find(' ', close) == text.npos) break;
    // Splitting "10, 20" at both separators gives "10", "" and "20", so the empty parts must be
    // erased before the values are counted or indexed.
    TransformFunction function{text.substr(0, open), splitAt(" ,", text.substr(open + 1, close - open - 1))};
    std::erase(function.values, "");
    functions.push_back(std::move(function));
    text.remove_prefix(close + 1);
  }
  return functions;
}

// A transform replaces the entity's position. Translations after a rotation, rotations about a point and matrices are
// ignored.
void applyTransform(SVGEntity& entity, const std::vector<TransformFunction>& functions) {
  // Sums the translations: "translate(10 0) translate(5 2) rotate(30) " ends with (15, 2) and a
  // rotation of 30 degrees.
  Vector2 moved(0);
  bool isTurned = false;
  for (const TransformFunction& function : functions) {
    if (function.Is("translate")) {
      if (!isTurned) moved += Vector2(function.Get(0, 0), function.Get(1, 0));
    } else if (function.Is("rotate")) {
      // A rotation about a point has three values and is not applied, but it still counts as a
      // turn and stops later translations from being added.
      if (function.values.size() == 1) entity.SetRotation(function.Get(0, 0) * kDegrees);
      isTurned = true;
    } else if (function.Is("scale")) {
      entity.SetScale(Vector4(function.Get(0, 1), function.Get(1, 1), 1, 1));
    }
  }
  // The sum is in SVG units and is scaled once here, so the loop must not scale its parts.
  entity.SetPosition(Vector4(moved * SVGResource::SVG_ANIM_OPTIMIZED_SCALE, 0, 0));
}

// Passes a colour to `set`, unless the text is empty. Returns false when the text is not a colour.
template <class Set>
bool readColour(std::string_view written, const Set& set) {
  // A missing property is no error. The setter is not called then, and the entity keeps the colour
  // it has.
  if (written.empty()) return true;
  const auto colour = SVGResource::WebToRgb(written);
  if (colour) set(*colour);
  return colour.has_value();
}

// Returns the first of these properties that the style has, or else the attribute.
std::string_view styled(const pugi::xml_node& element, std::initializer_list<const char*> properties,
                        const char* attribute) {
  // The order of the list decides, not the order in the style: with "text-align:" listed first,
  // "text-anchor:end;text-align:center" gives "center".
  for (const char* name : properties)
    if (const auto value = property(textOf(element, "style"), name); !value.empty()) return value;
  return textOf(element, attribute);
}

float fontSizeOf(const pugi::xml_node& element) {
  const float size = numberOrZero(element, "font-size");
  const std::string_view inStyle = property(textOf(element, "style"), "font-size:");
  // The size in the style comes first, then the attribute, then 32. "font-size:24px" is cut to
  // "24" before it is read; without "px" the search returns npos and the whole value is used.
  return numberIn(inStyle.substr(0, inStyle.find("px"))).value_or(size == 0 ? 32 : size);
}

void alignSvgText(const pugi::xml_node& element, SVGText& text) {
  const std::string_view across = styled(element, {"text-align:", "text-anchor:"}, "text-anchor");
  const std::string_view down = styled(element, {"text-vertical:"}, "text-vertical");
  const auto isMiddle = [](std::string_view word) { return word == "center" || word == "middle"; };
  // The two calls reach different overloads through the type of the enum, one for each direction.
  // Unknown or missing words fall back to top and left.
  text.SetAlignment(isMiddle(down) ? SVGTextAlignmentVert_Middle : SVGTextAlignmentVert_Top);
  text.SetAlignment(isMiddle(across)                       ? SVGTextAlignmentHorz_Centre
                    : across == "end" || across == "right" ? SVGTextAlignmentHorz_Right
                                                           : SVGTextAlignmentHorz_Left);
}

}  // namespace

bool SVGResource::LoadSVG(const std::string& fileName) {
  m_isUIT = false;
  pugi::xml_document document;
  // The document is local to this method, so views into its attributes must not be kept after the
  // parse. Parse is skipped when the scene could not be started.
  const bool isWhole = StartXmlScene(fileName, document) && Parse(document.document_element());
  if (isWhole)
    Optimize();
  else
    m_Hierarchy->Serialize();
  return isWhole;
}

bool SVGResource::Parse(const Element& root) {
  m_Width = float(xmlInt(root, "width"));
  m_Height = float(xmlInt(root, "height"));
  // The text box lives in members, so one left over from an earlier load would otherwise apply to
  // the first texts of this scene.
  ResetTextBox();
  return RecurseParse(root, *m_Hierarchy);
}

bool SVGResource::RecurseParse(const Element& element, SVGEntity& parent) {
  // all_of visits the children in order and stops at the first that fails, so nothing after a
  // malformed element is read.
  return std::all_of(element.begin(), element.end(), [&](const Element& child) {
    const std::string_view name = child.name();
    if (name == "g") return ParseGroup(child, parent);
    if (name == "image") return ParseImage(child, parent);
    if (name == "rect") return ParseRect(child, parent);
    if (name == "text") return ParseText(child, parent);
    // Elements without a method of their own, such as "defs", create no entity. Their children are
    // searched and go to the same parent.
    return name == "a" || RecurseParse(child, parent);  // links are skipped with their content
  });
}

void SVGResource::ResetTextBox() {
  m_TextBoxType = SVGTextBox_None;
  m_TextBoxOrigin = m_TextBoxSize = Vector2(0);
}

// ---- the elements ----

bool SVGResource::ParseGroup(const Element& element, SVGEntity& parent) {
  // A group without a name only moves the content of its parent group.
  if (textOf(element, "id").empty() || !textOf(element, "anchor").empty())
    return ParseCoordinates(element, *parent.GetParentGroup()->GetAnchor()) && RecurseParse(element, parent);
  // A text box must not reach from outside into a named group. Groups handled above do not reset
  // it, so it stays in force across them.
  ResetTextBox();
  auto& group = parent.Create<SVGGroup>();
  ParseShadow(element, group);
  // The children hang on the group's anchor, which is also what an unnamed group inside this one
  // moves.
  return ParseCommon(element, group) && RecurseParse(element, *group.GetAnchor());
}

bool SVGResource::ParseImage(const Element& element, SVGEntity& parent) const {
  const std::string file = ExtractFilename(element.attribute("xlink:href").value());
  // An image element that refers to a sound has nothing to show. Returning true skips it without
  // ending the parse.
  if (file.find(".wav") != file.npos) return true;
  // The prefix is compared without regard to case, unlike the ids in ParseRect. It is not cut off,
  // so ParseId stores it as part of the name.
  SVGPanel* panel = isSameWord(textOf(element, "id").substr(0, 5), "9box:") ? &parent.Create<SVGPanel>() : nullptr;
  SVGEntity& entity = panel ? static_cast<SVGEntity&>(*panel) : parent.Create<SVGImage>();
  if (!ParseCommon(element, entity)) return false;
  entity.SetSize(Vector2(numberOrZero(element, "width"), numberOrZero(element, "height")) * SVG_ANIM_OPTIMIZED_SCALE);
  SetTextureFile(entity, file);
  // The texture has to be set first, because the corners are a share of its size.
  if (panel) panel->SetCornerSize(panel->GetTextureSize() * kCornerShare);
  return true;
}

bool SVGResource::ParseRect(const Element& element, SVGEntity& parent) {
  // Stored for any rect, whatever its id, because the size of a hit box is taken from these
  // members too.
  m_TextBoxOrigin = {numberOrZero(element, "x"), numberOrZero(element, "y")};
  m_TextBoxSize = {numberOrZero(element, "width"), numberOrZero(element, "height")};
  const std::string_view id = textOf(element, "id");
  if (id.starts_with("TextBox")) m_TextBoxType = SVGTextBox_Wrap;
  if (id.starts_with("TextFit")) m_TextBoxType = SVGTextBox_Fit;
  const bool isClipBox = id.starts_with("ClipBox");
  // Other rects are done here and create no entity. A text box is only remembered for ParseText.
  if (!isClipBox && !id.starts_with("HitBox")) return true;
  auto& box = parent.Create<SVGHitBox>();
  box.SetName(id);
  box.SetSize(m_TextBoxSize);
  if (isClipBox) box.SetClipBox(true, true);
  return ParseCoordinates(element, box);
}

bool SVGResource::ParseText(const Element& element, SVGEntity& parent) const {
  auto& text = parent.Create<SVGText>();
  const std::string_view style = textOf(element, "style");
  if (!ParseCommon(element, text) ||
      !readColour(property(style, "stroke:"), [&](const Colour& stroke) { text.SetStrokeColour(stroke); }) ||
      !readColour(property(style, "fill:"), [&](const Colour& fill) { text.SetFillColour(fill); }))
    return false;
  // Takes the box that the preceding rects left in the members, or SVGTextBox_None when there was
  // none since the last reset.
  text.SetTextBox(m_TextBoxType, m_TextBoxOrigin, m_TextBoxSize);
  text.SetDictionary("Localization.xml");
  text.SetFont(std::string(styled(element, {"font-family:"}, "font-family")));
  text.SetFontSize(fontSizeOf(element));
  alignSvgText(element, text);
  text.SetTextTag(XMLHelper::GetInnerText(element).value_or(""));
  // Text spans become entities of their own but stay empty, because the text already contains theirs.
  for (const Element& part : element.children("tspan"))
    if (!ParseCommon(part, parent.Create<SVGText>())) return false;
  return true;
}

// ---- common attributes ----

bool SVGResource::ParseCommon(const Element& element, SVGEntity& entity) {
  // Only coordinates and styles can fail. An element without an id keeps the name its entity
  // already has.
  ParseId(element, entity);
  return ParseCoordinates(element, entity) && ParseStyles(element, entity);
}

void SVGResource::ParseId(const Element& element, SVGEntity& entity) {
  if (const std::string_view id = textOf(element, "id"); !id.empty()) entity.SetName(id);
}

bool SVGResource::ParseCoordinates(const Element& element, SVGEntity& entity) {
  // A coordinate that is missing or 0 leaves that axis as it is. This matters for unnamed groups,
  // which pass the existing anchor of their parent group.
  if (const float x = numberOrZero(element, "x"); x != 0) entity.SetPositionX(x * SVG_ANIM_OPTIMIZED_SCALE);
  if (const float y = numberOrZero(element, "y"); y != 0) entity.SetPositionY(y * SVG_ANIM_OPTIMIZED_SCALE);
  const std::string_view written = textOf(element, "transform");
  if (written.empty()) return true;
  const auto functions = parseTransform(written);
  // Has to come after x and y, because it sets the whole position and so overrides both.
  if (functions) applyTransform(entity, *functions);
  return functions.has_value();
}

bool SVGResource::ParseStyles(const Element& element, SVGEntity& entity) {
  const std::string_view style = textOf(element, "style");
  const auto tint = [&](const Colour& colour) { entity.SetColour(colour); };
  // The style is read before the attribute, so when both have a fill the attribute is applied
  // last.
  if (!readColour(property(style, "fill:"), tint) || !readColour(textOf(element, "fill"), tint)) return false;
  // A value of 0 is treated like a missing one and sets nothing. As with the fill, the attribute
  // comes after the style.
  for (const std::string_view written : {property(style, "opacity:"), textOf(element, "opacity")})
    if (const float opacity = numberIn(written).value_or(0); opacity != 0) entity.SetOpacity(opacity);
  if (textOf(element, "visibility") == "hidden") entity.SetVisible(false);
  return true;
}

void SVGResource::ParseShadow(const Element& element, SVGGroup& group) {
  const std::string_view shadow = textOf(element, "dropshadow");
  // The attribute has the same form as a style, such as "opacity:0.5;distance:3;angle:45". A part
  // that is missing or unreadable counts as 0.
  const auto number = [&](std::string_view name) { return numberIn(property(shadow, name)).value_or(0); };
  if (!shadow.empty()) group.SetShadow(number("opacity:"), number("distance:"), number("angle:"));
}
