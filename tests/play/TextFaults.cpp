#include "play/TextFaults.h"

#include <regex>
#include <sstream>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/MenuPage.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/scene/SVGHierarchy.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"

namespace {

// A glyph's quad includes its outline, padding and accents, so it may overhang the box by this share of the font size.
constexpr float kOverhang = .6f;
constexpr float kNarrowest = .6f;  // the smallest horizontal scale at which text is still legible

// The width of these words on a single line, in the font and size of `style`.
float measure(const SVGText& style, std::string_view words) {
  SVGText probe(style);
  probe.SetTextBoxType(SVGTextBox_None);
  probe.SetText(words);
  return probe.GetSize().x;
}

// Either the words are written like an identifier, or the code wrote a tag where it meant the tag's phrase.
bool showsTag(const SVGText& text, const std::string& words) {
  static const std::regex kIdentifier(R"(\w_\w|^\w*[a-z][A-Z]\w*$)");
  const bool wasLookedUp = text.GetText() != words;
  return std::regex_search(words, kIdentifier) || (!wasLookedUp && phrase(words, words) != words);
}

void collectFaults(SVGEntity& entity, std::vector<std::string>& faults) {
  if (!entity.IsShown()) return;
  if (auto* text = dynamic_cast<SVGText*>(&entity); text && text->VisibleForRender())
    if (const std::string fault = findFault(*text); !fault.empty())
      faults.push_back(std::string(text->GetName()) + " \"" + std::string(text->GetDisplayString()) + "\" " + fault);
  for (SVGEntity* child = entity.FirstChild(); child; child = child->NextSibling()) collectFaults(*child, faults);
}

}  // namespace

std::string findFault(SVGText& text) {
  const std::string words(text.GetDisplayString());
  if (words.empty()) return "";
  if (words.find_first_of("{}") != words.npos) return "has a value that was not filled in";
  if (showsTag(text, words)) return "shows a tag";
  if (text.GetTextBoxType() == SVGTextBox_None) return "";

  const Vector2 limit = text.GetTextBoxSize() + kOverhang * text.GetFontSize();
  if (text.GetSize().x > limit.x) return "is wider than its box";
  if (text.GetSize().y > limit.y) return "is higher than its box";
  if (text.GetTextBoxType() == SVGTextBox_Fit) return measure(text, words) * kNarrowest > limit.x ? "is squeezed" : "";
  std::istringstream stream(words);
  for (std::string word; stream >> word;)
    if (measure(text, word) > limit.x) return "is broken within a word";
  return "";
}

std::vector<std::string> findTextFaults() {
  std::vector<std::string> faults;
  const MenuPage& page = *MenuRoot::Instance()->GetCurrentMenu();
  for (int i = 0; i < page.GetNumMenuLayers(); i++)
    if (MenuLayer& layer = *page.GetMenuLayer(i); layer.IsActive() && layer.IsVisible() && layer.GetHierarchy())
      collectFaults(*layer.GetHierarchy(), faults);
  return faults;
}
