/*
 * Turns parsed source lines into screens by expanding widgets and copies into a tree of entities.
 * Declarations are looked up while a screen is built, so ReadShared has to run before Build, and a
 * file must declare its own widgets, colours and styles above the screens that use them. Expand
 * hands each line to AddCopies and AddOne, which go through ReadEntity or ExpandWidget and back to
 * Expand for nested lines. Sequences are gathered in m_sequences on the way and built once the
 * tree is complete.
 */
#include "ScreenBuilder.h"

#include <algorithm>

#include "engine/base/Maths.h"
#include "engine/base/Palette.h"

namespace screens {
namespace {

// Accepted on built-in words and widgets alike. A key listed here is merely permitted: AddCopies
// reads rep and from, ReadCommonKeys the others.
const Words kCommonKeys{"rep", "from", "hide", "alpha", "scale", "turn", "code", "do", "touch"};

// The keys of a `screen` line and the attributes that they become in the menu list.
const std::map<std::string, std::string> kLayerKeys{{"players", "subanimationcount"},
                                                    {"in", "inanim"},
                                                    {"idle", "idleanim"},
                                                    {"out", "outanim"},
                                                    {"enter", "playonenter"}};

const std::map<std::string, int> kSides{{"left", 0}, {"centre", 1}, {"right", 2}};

// Names the line of the screen when the error is in a file that many screens share.
SourceError locateInScreen(const SourceError& error, const SourceLine& line) {
  // The error text is expected to begin with the path of the file it concerns. An error in the
  // screen's own file passes unchanged.
  const std::string text = error.what();
  return text.starts_with(line.file) ? error : SourceError(line, "in " + text);
}

}  // namespace

// The syntax of a word that creates one entity.
struct ScreenBuilder::Syntax {
  Kind kind;
  bool hasLook;  // an image or a text style stands before the numbers
  size_t requiredNumbers;
  Words keys;
};

const std::map<std::string, ScreenBuilder::Syntax> ScreenBuilder::s_syntax{
    {"group", {Kind::Group, false, 0, {}}},
    {"list", {Kind::Group, false, 2, {"window", "rows", "recycling", "grows"}}},
    {"image", {Kind::Image, true, 3, {"tint"}}},
    {"panel", {Kind::Panel, true, 4, {"tint"}}},
    {"text", {Kind::Text, true, 4, {"size", "align", "colour", "fit", "sample", "holds"}}},
    {"hit", {Kind::Hit, false, 3, {}}},
    {"clip", {Kind::Clip, false, 4, {}}},
};

// WORD [NAME] [LOOK] x y w h [PHRASE]
struct ScreenBuilder::Arguments {
  // `before` has the words ahead of the first number, `after` those behind the numbers. A fifth
  // number also lands in `after`, so a text can show a number as its phrase.
  Words before, after;
  std::vector<float> numbers;
  float At(size_t i, float otherwise = 0) const { return i < numbers.size() ? numbers[i] : otherwise; }
};

ScreenBuilder::Arguments ScreenBuilder::ReadArguments(const SourceLine& line, const VariableScope& scope) const {
  Arguments found;
  for (auto& argument : line.arguments) {
    // Names are replaced before the test for a number, so "$w" can supply a coordinate. "text
    // Title Big 0 20 300 40 hello" gives before = Title, Big; four numbers; after = hello.
    const std::string word = scope.Substitute(line, argument);
    auto value = scope.Evaluate(word);
    // In "10 abc 30" the word abc goes to `after`, and the 30 that follows shows that it was meant
    // as a number.
    if (value && !found.after.empty()) throw SourceError(line, "\"" + found.after[0] + "\" is not a number");
    if (value && found.numbers.size() < 4)
      found.numbers.push_back(float(*value));
    else
      (found.numbers.empty() ? found.before : found.after).push_back(word);
  }
  if (found.after.size() > 1) throw SourceError(line, "too many words after the numbers: " + join(found.after));
  return found;
}

ColourBytes ScreenBuilder::FindColour(const SourceLine& line, const std::string& name) const {
  // Declared names come first, so a colour name that looks like six hex digits still means the
  // declared colour.
  auto known = m_colours.find(name);
  if (known != m_colours.end()) return known->second;
  Colour colour;
  if (name.size() != 6 || !readHexColour(name, colour)) throw SourceError(line, "no colour is called \"" + name + "\"");
  return colour;
}

// ---- entities

void ScreenBuilder::Expand(const std::vector<SourceLine>& lines, VariableScope& scope, std::vector<Entity>& out) {
  for (auto& line : lines)
    if (!scope.GuardsHold(line))
      continue;
    else if (line.word == "sequence")
      m_sequences.Add(line, scope);
    else
      AddCopies(line, scope, out);
}

void ScreenBuilder::AddCopies(const SourceLine& line, VariableScope& scope, std::vector<Entity>& out) {
  auto rep = line.Find("rep");
  if (!rep) return AddOne(line, scope, out, 0, 0);
  // Two parts are rejected because a dx without a dy is incomplete. A count alone puts all copies
  // in the same place.
  const Words parts = split(*rep, ',');
  if (parts.size() > 4 || parts.size() == 2)
    throw SourceError(line, "rep needs count or count,dx,dy or count,dx,dy,number in a row");
  float n[4] = {};
  for (size_t i = 0; i < parts.size(); i++) n[i] = scope.Number(line, parts[i]);
  const int first = int(scope.Number(line, "from", 0)), row = int(n[3]);
  // With "6,100,50,3", copy 4 is in column 4 % 3 = 1 and row 4 / 3 = 1, so it moves by 100 and 50.
  // Without a row length, copy 4 moves by 400 and 200. A count of zero or less creates nothing.
  for (int i = 0; i < int(n[0]); i++) {
    VariableScope copy = scope;
    copy.copyIndex = i;
    // The index always starts at 0, while the number starts at "from": with from=1 the third copy
    // has index 2 and number 3.
    copy.copyNumber = std::to_string(first + i);
    AddOne(line, copy, out, n[1] * float(row ? i % row : i), n[2] * float(row ? i / row : i));
  }
}

void ScreenBuilder::AddOne(const SourceLine& line, VariableScope& scope, std::vector<Entity>& out, float dx, float dy) {
  Entity entity;
  // An entity inside a widget gets the line of the outermost call, since the widget's own line may
  // be in another file.
  entity.line = scope.callLine ? scope.callLine : line.number;
  bool isWidget = false;
  if (auto syntax = s_syntax.find(line.word); syntax != s_syntax.end()) {
    ReadEntity(line, syntax->second, scope, entity);
  } else {
    // A widget of the file itself takes precedence over a shared one with the same name.
    auto def = m_own.find(line.word);
    if (def == m_own.end() && (def = m_shared.find(line.word)) == m_shared.end())
      throw SourceError(line, "no widget is called \"" + line.word + "\"");
    ExpandWidget(def->second, line, scope, entity);
    isWidget = true;
  }
  if (isWidget && entity.children.empty()) return;  // the widget contains only sequences
  entity.x += dx, entity.y += dy;
  // Must follow the reading of the entity: scale multiplies the stretch of a panel, alpha defaults
  // to the opacity of the tint, and touch looks for a hit box among the children.
  ReadCommonKeys(line, scope, entity);
  if (entity.name.empty())
    entity.name = entity.button && entity.button->code ? "Press" + std::to_string(*entity.button->code) : "-";
  out.push_back(std::move(entity));
}

// group, image, panel, text, hit, clip, list
void ScreenBuilder::ReadEntity(const SourceLine& line, const Syntax& syntax, VariableScope& scope, Entity& entity) {
  Words allowed = kCommonKeys;
  allowed.insert(allowed.end(), syntax.keys.begin(), syntax.keys.end());
  allowOnly(line, allowed);
  const Arguments arguments = ReadArguments(line, scope);
  // When a look is required, a single word is the look and the name stays empty: "image Card 0 0
  // 80" shows Card. With two words the name comes first.
  const size_t words = syntax.hasLook ? 2 : 1;
  if (arguments.before.size() > words || (syntax.hasLook && arguments.before.empty()) ||
      arguments.numbers.size() < syntax.requiredNumbers)
    throw SourceError(
        line, "\"" + line.word + "\" needs " + (syntax.hasLook ? "[name] look" : "[name]") + " x y" +
                  (syntax.requiredNumbers > 2 ? " w h" : "") +
                  (arguments.before.size() > 1 ? " (\"" + arguments.before.back() + "\" is not a number)" : ""));
  if (syntax.kind != Kind::Text && !arguments.after.empty())
    throw SourceError(line, "\"" + arguments.after[0] + "\" is not a number");

  entity.kind = syntax.kind;
  if (arguments.before.size() == words)
    entity.name = arguments.before[0];
  else if (entity.kind == Kind::Hit)
    entity.name = "Hit";
  entity.x = arguments.At(0), entity.y = arguments.At(1);
  // Without a fourth number the height equals the width, which is why an image needs just three.
  entity.w = arguments.At(2), entity.h = arguments.At(3, entity.w);
  if (entity.kind == Kind::Text) ReadText(line, scope, arguments, entity);
  if (entity.kind == Kind::Image || entity.kind == Kind::Panel) ReadImage(line, scope, arguments.before.back(), entity);
  Expand(line.body, scope, entity.children);
  if (line.word != "list") return;
  entity.scroll = Scroll{line.Get("window"), line.Get("recycling", "1") != "0", scope.Number(line, "grows", 1)};
  // Runs after Expand, when rows made by rep are separate children. Each direct child becomes a
  // button of the row class, and keeps the code and action that it already has.
  for (auto& row : entity.children) {
    if (!row.button) row.button = Button{};
    row.button->rowClass = line.Get("rows");
  }
}

void ScreenBuilder::ReadImage(const SourceLine& line, const VariableScope& scope, const std::string& name,
                              Entity& entity) {
  auto size = m_imageSizes.Find(name);
  if (!size) throw SourceError(line, "no image is called \"" + name + "\"");
  entity.image = "PNG/" + name + ".png";
  if (auto tint = line.Find("tint")) entity.tint = FindColour(line, scope.Substitute(line, *tint));
  if (entity.kind != Kind::Panel) return;
  auto [w, h] = *size;  // the game keeps the corners at this size and stretches the rest by the scale
  // Images declared by name alone have width 0, by which the next line would divide.
  if (w <= 0) throw SourceError(line, "\"" + name + "\" has no size of its own and cannot be a panel");
  // A 300 x 100 panel with a 100 x 50 image gets the scales 3 and 2 and the size 100 x 50. The
  // scales must be calculated before the size is overwritten.
  entity.sx = entity.w / w, entity.sy = entity.h / h, entity.w = w, entity.h = h;
}

void ScreenBuilder::ReadText(const SourceLine& line, const VariableScope& scope, const Arguments& arguments,
                             Entity& entity) {
  auto style = m_styles.find(arguments.before.back());
  if (style == m_styles.end()) throw SourceError(line, "no text style is called \"" + arguments.before.back() + "\"");
  entity.font = style->second.font, entity.size = scope.Number(line, "size", style->second.size);
  entity.tint = style->second.fill, entity.outline = style->second.outline;
  if (auto fill = line.Find("colour")) entity.tint = FindColour(line, scope.Substitute(line, *fill));
  auto side = kSides.find(scope.Substitute(line, line.Get("align", "centre")));
  if (side == kSides.end()) throw SourceError(line, "align is left, centre or right");
  entity.alignX = side->second;
  entity.text = arguments.after.empty() ? "" : arguments.after[0];
  entity.sample = scope.Substitute(line, line.Get("sample"));
  // The name of a phrase set is replaced by its tags; other names are kept as tags or patterns. If
  // set "moods" is "happy,sad", then "moods,title" becomes "happy,sad,title".
  for (const std::string& name : split(scope.Substitute(line, line.Get("holds")), ',')) {
    const auto set = m_phraseSets.find(name);
    if (!entity.possiblePhrases.empty()) entity.possiblePhrases += ',';
    entity.possiblePhrases += set == m_phraseSets.end() ? name : set->second;
  }
  entity.shrinksToFit = scope.Number(line, "fit", 0) != 0;
  // In UTF-8, characters up to U+00FF start with a byte of at most 0xC3, and continuation bytes
  // are lower. The cast is needed because char may be signed.
  for (char byte : entity.text + entity.sample)
    if (uint8_t(byte) > 0xC3)
      throw SourceError(line, "literal text can only have Latin letters; use a phrase for others");
}

// A widget becomes a group. The lines of its `def` are positioned relative to its centre.
void ScreenBuilder::ExpandWidget(const SourceLine& def, const SourceLine& call, VariableScope& scope, Entity& group) {
  Words allowed = kCommonKeys;
  VariableScope inner;
  // The copy index and number carry over, so the lines of a widget under rep can tell their copies
  // apart.
  inner.copyIndex = scope.copyIndex, inner.copyNumber = scope.copyNumber, inner.nesting = scope.nesting + 1;
  inner.callLine = scope.callLine ? scope.callLine : call.number;
  // A widget that uses itself would otherwise recurse without end; the limit also applies to
  // honest nesting deeper than 20.
  if (inner.nesting > 20) throw SourceError(call, "\"" + call.word + "\" contains itself");
  // The keys of the `def` line are the widget's parameters with their defaults, and a call may set
  // no others besides the common keys. Each value records the scope in which its names count: a
  // default belongs to the widget, a value from the call to the caller.
  for (auto& [key, value] : def.keys) {
    allowed.push_back(key);
    inner.keys[key] = {value, &inner};
  }
  allowOnly(call, allowed);
  for (auto& [key, value] : call.keys)
    if (inner.keys.count(key)) inner.keys[key] = {scope.Substitute(call, value), &scope};

  const Arguments arguments = ReadArguments(call, scope);
  // A widget with a "look" key takes words like an image does: one word is the look, two are name
  // and look.
  const size_t words = inner.keys.count("look") ? 2 : 1;
  if (arguments.before.size() > words) throw SourceError(call, "\"" + arguments.before.back() + "\" is not a number");
  if (words == 2 && !arguments.before.empty()) inner.keys["look"] = {arguments.before.back(), &scope};
  if (arguments.before.size() == words) inner.keys["name"] = {arguments.before[0], &scope};
  if (!arguments.after.empty()) {
    if (!inner.keys.count("phrase"))
      throw SourceError(
          call, "\"" + call.word + "\" shows no text, so it cannot have the phrase \"" + arguments.after[0] + "\"");
    inner.keys["phrase"] = {arguments.after[0], &scope};
  }
  // Positions stay with the group, but the size is passed on as the keys w and h, so the lines of
  // the widget can use $w and $h.
  if (arguments.numbers.size() > 2) inner.keys["w"] = {std::to_string(arguments.numbers[2]), &inner};
  if (arguments.numbers.size() > 3) inner.keys["h"] = {std::to_string(arguments.numbers[3]), &inner};
  // This has to wait until the call's values are in, so that a default of "$w" takes the width
  // from the call. Values from the caller are left alone, because their names were already
  // replaced in the caller's scope.
  for (auto& [key, value] : inner.keys)  // default values may refer to other keys
    if (value.scope == &inner && value.text.find('$') != std::string::npos)
      value.text = inner.Substitute(def, value.text);

  group.name = inner.keys.count("name") ? inner.keys["name"].text : "";
  group.x = arguments.At(0), group.y = arguments.At(1);
  try {
    // An error in the widget's body is reported together with the line of the call, so that the
    // screen at fault can be found.
    Expand(def.body, inner, group.children);
  } catch (const SourceError& error) {
    throw locateInScreen(error, call);
  }
  // Lines nested under the call see the caller's names, not the widget's keys, and their entities
  // come after those of the widget.
  Expand(call.body, scope, group.children);
}

void ScreenBuilder::ReadCommonKeys(const SourceLine& line, const VariableScope& scope, Entity& entity) {
  entity.hidden = scope.Number(line, "hide", 0) != 0;
  // Without the key the present opacity is converted to 0..1 and back, so the alpha of the tint or
  // text style stays.
  entity.tint.a = ColourBytes::ToByte(scope.Number(line, "alpha", float(entity.tint.a) / 255));
  const float scale = scope.Number(line, "scale", 1);
  // A panel stretched by 3 with scale .5 ends at 1.5.
  entity.sx *= scale, entity.sy *= scale;
  entity.rotation = scope.Number(line, "turn", 0) * kDegrees;
  if (line.Find("code") || line.Find("do")) {
    if (!entity.button) entity.button = Button{};
    if (line.Find("code")) entity.button->code = int(scope.Number(line, "code", 0));
    entity.button->action = scope.Substitute(line, line.Get("do"));
  }
  if (entity.button) {
    // The first hit box among the direct children is the default. One deeper in the tree has to be
    // named with touch; otherwise the name stays empty and the whole entity reacts.
    auto hit = std::find_if(entity.children.begin(), entity.children.end(),
                            [](const Entity& child) { return child.kind == Kind::Hit; });
    entity.button->touch = scope.Substitute(line, line.Get("touch", hit != entity.children.end() ? hit->name : ""));
  }
}

// ---- files

void ScreenBuilder::Declare(const SourceLine& line, Widgets& widgets) {
  const std::string& name = line.Argument(0, "a name");
  if (line.word == "def") {
    // AddOne looks for built-in words first, so a widget with such a name could not be reached.
    if (s_syntax.count(name)) throw SourceError(line, "\"" + name + "\" is a word of the language");
    // The line is stored with its body and expanded anew at each use. A later `def` of the same
    // name in the same set replaces it.
    widgets[name] = line;
  } else if (line.word == "colour") {
    // The value goes through FindColour, so it can also be the name of a colour declared earlier.
    m_colours[name] = FindColour(line, line.Argument(1, "its six digits"));
  } else if (line.word == "style") {
    if (line.arguments.size() != 5) throw SourceError(line, "a text style is: name font size fill outline");
    m_styles[name] = {line.arguments[1], line.Number(2, "the size"), FindColour(line, line.arguments[3]),
                      FindColour(line, line.arguments[4])};
  } else if (line.word == "phrases") {
    // Repeated declarations of a set add to it: "phrases moods happy" and then "phrases moods sad"
    // give "happy,sad".
    std::string& all = m_phraseSets[name];
    for (size_t i = 1; i < line.arguments.size(); i++) all += (all.empty() ? "" : ",") + line.arguments[i];
  } else if (line.word == "images") {
    // The first argument is an image as well, not a name for the group.
    for (auto& image : line.arguments) m_imageSizes.AddUnsized(image);
  } else {
    throw SourceError(line, "\"" + line.word + "\" is not allowed here");
  }
}

void ScreenBuilder::ReadShared(const std::string& path) {
  for (auto& line : readSourceFile(path)) Declare(line, m_shared);
}

std::vector<Screen> ScreenBuilder::Build(const std::string& path) {
  std::vector<Screen> screens;
  // Widgets of the previous file are dropped. Colours, styles, phrase sets and images are not, so
  // they remain for files built later.
  m_own.clear();
  for (auto& line : readSourceFile(path))
    if (line.word == "screen" || line.word == "motion")
      screens.push_back(BuildScreen(line));
    else
      Declare(line, m_own);
  return screens;
}

Screen ScreenBuilder::BuildScreen(const SourceLine& line) {
  Screen screen;
  screen.file = line.file;
  screen.name = line.Argument(0, "a name");
  if (line.arguments.size() > 1) screen.renderGroup = line.arguments[1];
  for (auto& [key, value] : line.keys) {
    auto known = kLayerKeys.find(key);
    if (known == kLayerKeys.end())
      throw SourceError(line, "a screen has no key \"" + key + "\" (possible keys: players in idle out enter)");
    screen.attributes.push_back({known->second, value});
  }
  VariableScope scope;
  // Expand adds to this collection, so it must start empty or the sequences of the previous screen
  // would appear in this one.
  m_sequences = {};
  Expand(line.body, scope, screen.entities);
  try {
    // Comes after Expand because the sequences are built against the finished entities.
    screen.sequences = m_sequences.Build(screen.entities);
  } catch (const SourceError& error) {
    throw locateInScreen(error, line);
  }
  return screen;
}

}  // namespace screens
