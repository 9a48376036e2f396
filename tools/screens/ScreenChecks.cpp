/*
 * Looks for mistakes in screens: texts too large for their box, touch areas that are too small or
 * overlap, lists with too few rows, and names or sequence targets that are not found. Each check
 * walks the entities on its own and appends its warnings to out, so the checks share no other
 * state and can run in any order. For touches, a GroupTransform is handed down the tree to turn
 * local positions into canvas positions. Mistakes in a screen are reported and the check goes on,
 * but an unknown word in the file of required names throws.
 */
#include "ScreenChecks.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

#include "Phrases.h"
#include "SceneWriter.h"
#include "TextMeasurer.h"
#include "VariableScope.h"
#include "engine/base/SourceLines.h"

namespace screens {
namespace {

constexpr float kTouchWidth = 144, kTouchHeight = 132;
constexpr float kMinSqueeze = .6f;   // text that is squeezed further is hard to read
constexpr float kMaxOverlap = 24;    // of two touch areas
constexpr float kHalfWidth = 1365;   // of a 16:9 screen
constexpr float kTolerance = 1.04f;  // by which a text may exceed its box

std::string locationOf(const Screen& screen, int line) { return screen.file + ":" + std::to_string(line) + ": "; }

// Visits a parent before its children; checkBindings depends on this order.
void forEachEntity(const std::vector<Entity>& entities, const std::function<void(const Entity&)>& visit) {
  for (auto& entity : entities) visit(entity), forEachEntity(entity.children, visit);
}

// ---- texts

// Returns the tags of all phrases that a text can show.
Words possibleTags(const Entity& entity, const Phrases& phrases) {
  Words tags;
  if (!entity.text.empty()) {
    // A leading quote marks text that is no tag, so there is no phrase to look up.
    if (entity.text[0] != '\'') tags.push_back(entity.text);
  } else if (phrases.Find(entity.sample, "english")) {
    tags.push_back(entity.sample);
  }
  if (entity.possiblePhrases.empty()) return tags;
  for (auto& pattern : split(entity.possiblePhrases, ',')) {
    Words found = phrases.Matching(pattern);
    // A pattern without a match is kept as if it were a tag, so that checkTexts reports it as a
    // missing phrase.
    if (found.empty()) found.push_back(pattern);
    tags.insert(tags.end(), found.begin(), found.end());
  }
  return tags;
}

// How a text fits its box.
struct Fit {
  float ratio = 0;  // of the needed to the available space; up to 1 the text fits
  std::string problem;
};

Fit measureFit(const Entity& entity, const std::string& text, const TextMeasurer& measurer) {
  // The huge limit keeps the text from wrapping, so this is the width it needs on one line.
  const float widthRatio = measurer.Measure(text, entity.font, entity.size, 1e6f).width / entity.w;
  // The factor moves the limit to where the text is squeezed to 60 %. A text of 400 in a box of
  // 200 has the ratio 2 * .6 = 1.2 and is squeezed to 50 %; one of 300 gets .9 and fits.
  if (entity.shrinksToFit)
    return {widthRatio * kMinSqueeze, "is squeezed to " + std::to_string(int(100 / widthRatio)) + " % of its width"};
  const TextMeasurer::Size size = measurer.Measure(text, entity.font, entity.size, entity.w);
  // One of the lines counts with only .9 of the font size, the others with the full line height. A
  // single line of size 40 needs 36, which in a box of 30 gives 1.2.
  const float heightRatio = entity.size * (TextMeasurer::kLineHeight * float(size.lines - 1) + .9f) / entity.h;
  // Breaking a word can make the text fit in height, so the width counts as well and the larger
  // ratio decides.
  if (size.hasBrokenWord) return {std::max(heightRatio, widthRatio), "has a word that is too long"};
  return {heightRatio, "takes " + std::to_string(size.lines) + " lines"};
}

// ---- touches

struct Area {
  // Starts inside out, so that the first Add takes over the other area unchanged, and adding an
  // area without content has no effect.
  float left = 1e6f, top = 1e6f, right = -1e6f, bottom = -1e6f;
  float Width() const { return right - left; }
  float Height() const { return bottom - top; }
  void Add(Area a) {
    *this = {std::min(left, a.left), std::min(top, a.top), std::max(right, a.right), std::max(bottom, a.bottom)};
  }
  // Areas that lie apart give a negative width or height: 0 to 100 and 150 to 250 share -50. A
  // caller must therefore look at both.
  Area Shared(Area a) const {
    return {std::max(left, a.left), std::max(top, a.top), std::min(right, a.right), std::min(bottom, a.bottom)};
  }
  std::string Size() const { return std::to_string(int(Width())) + " x " + std::to_string(int(Height())); }
};

// The position and scale of a group on the canvas.
struct GroupTransform {
  float x = 0, y = 0, sx = 1, sy = 1;
  GroupTransform Apply(const Entity& entity) const {
    // Positions are in the scale of the parent: with x 100 and sx 2, a child at x 10 ends up at
    // 120. The absolute value keeps the size of mirrored entities positive. Rotation is not
    // considered.
    GroupTransform inner{x + entity.x * sx, y + entity.y * sy, sx * std::abs(entity.sx), sy * std::abs(entity.sy)};
    // The edge replaces the computed x, whatever the parents add up to, while y and the scale are
    // kept.
    if (entity.name.find("Left:") != entity.name.npos) inner.x = -kHalfWidth;
    if (entity.name.find("Right:") != entity.name.npos) inner.x = kHalfWidth;
    return inner;
  }
};

// Returns the area of an entity, or for a group that of its content. Texts are excluded, since their size varies.
Area areaOf(const Entity& entity, GroupTransform parent) {
  const GroupTransform p = parent.Apply(entity);
  if (entity.kind != Kind::Group) {
    // The position is the centre: a width of 100 at scale 2 reaches 100 to either side.
    const float w = entity.w * p.sx / 2, h = entity.h * p.sy / 2;
    return {p.x - w, p.y - h, p.x + w, p.y + h};
  }
  Area all;
  for (auto& child : entity.children)
    if (child.kind != Kind::Text) all.Add(areaOf(child, p));
  return all;
}

struct TouchTarget {
  // Points into the screen, which must stay unchanged while the targets are in use.
  const Entity* button;
  Area area;
};

// Returns the area in which a touch presses a button. Adds a warning and returns nothing when its hit box is missing or
// ambiguous.
std::optional<Area> touchArea(const Screen& screen, const Entity& entity, GroupTransform parent, Warnings& out) {
  const std::string& touch = entity.button->touch;
  if (touch.empty()) return areaOf(entity, parent);
  const Entity* hitBox = findEntity(entity.children, touch);
  if (!hitBox) {
    out.push_back(locationOf(screen, entity.line) + "nothing in \"" + entity.name + "\" is called \"" + touch + "\"");
    return std::nullopt;
  }
  // If a direct child has the name but the search returned a different entity, it is unclear which
  // one is meant.
  auto own = std::find_if(entity.children.begin(), entity.children.end(), [&](auto& c) { return c.name == touch; });
  if (own != entity.children.end() && &*own != hitBox) {
    out.push_back(locationOf(screen, entity.line) + "the game uses another \"" + touch + "\" as the hit box of \"" +
                  entity.name + "\": put the right one first");
    return std::nullopt;
  }
  // areaOf applies the transform of the hit box itself, so that of the button has to be applied
  // here.
  return areaOf(*hitBox, parent.Apply(entity));
}

// Collects the targets in drawing order, a button before those inside it, so that the later of two
// lies on top. checkTouch relies on this.
void findTouchTargets(const Screen& screen, const std::vector<Entity>& entities, GroupTransform parent,
                      bool isParentVisible, std::vector<TouchTarget>& targets, Warnings& out) {
  for (auto& entity : entities) {
    // Hiding a group hides its content. Hidden buttons are still checked for size, but do not
    // become targets, so they cannot overlap with others.
    const bool isVisible = isParentVisible && !entity.hidden;
    if (entity.button && entity.button->rowClass.empty())
      if (auto area = touchArea(screen, entity, parent, out)) {
        if (area->Width() < kTouchWidth || area->Height() < kTouchHeight)
          out.push_back(locationOf(screen, entity.line) + "\"" + entity.name + "\" has a touch area of only " +
                        area->Size() + "; a thumb needs " + Area{0, 0, kTouchWidth, kTouchHeight}.Size());
        if (isVisible) targets.push_back({&entity, *area});
      }
    findTouchTargets(screen, entity.children, parent.Apply(entity), isVisible, targets, out);
  }
}

// ---- names

const std::map<std::string, Kind> kKinds{
    {"group", Kind::Group}, {"image", Kind::Image}, {"panel", Kind::Panel}, {"text", Kind::Text}};

// Slot# with number 3 becomes Slot3. Only the first mark is replaced, and a name without one is
// returned as it is.
std::string replaceNumber(std::string name, int number) {
  auto mark = name.find('#');
  return mark == name.npos ? name : name.replace(mark, 1, std::to_string(number));
}

// The entities are the scope of the search: the whole screen for a block at the top, the content
// of the found entity for an "in" block.
void checkBlock(const Screen& screen, const SourceLine& block, const std::vector<Entity>& entities, Warnings& out) {
  for (auto& line : block.body) {
    auto kind = kKinds.find(line.word);
    if (kind == kKinds.end() && line.word != "any" && line.word != "in" && line.word != "sequence")
      throw SourceError(
          line, "\"" + line.word + "\" is not allowed here; expected any, group, image, panel, text, sequence or in");
    auto missing = [&](const std::string& what, const std::string& name) {
      out.push_back(locationOf(screen, entities.empty() ? 1 : entities[0].line) + "the game looks for " + what + "\"" +
                    name + "\"" + (block.word == "in" ? " in every " + block.arguments[0] : ""));
    };
    // Without "rep" a line is checked once, with number 0. With rep 3 and from 1, Slot# stands for
    // Slot1, Slot2 and Slot3.
    const int count = std::stoi(line.Get("rep", "1")), first = std::stoi(line.Get("from", "0"));
    for (int i = first; i < first + count; i++)
      for (auto& argument : line.arguments) {
        const std::string name = replaceNumber(argument, i);
        // Sequences belong to the screen, so they are looked up there even from within an "in"
        // block.
        if (line.word == "sequence") {
          auto& all = screen.sequences;
          if (std::none_of(all.begin(), all.end(), [&](auto& s) { return s.name == name; }))
            missing("the sequence ", name);
          continue;
        }
        auto found = findEntity(entities, name);
        // The words "any" and "in" are not in kKinds, so they accept an entity of any kind.
        if (!found || (kind != kKinds.end() && found->kind != kind->second))
          missing(kind == kKinds.end() ? "" : "the " + line.word + " ", name);
        // Below a missing entity nothing is checked, which leaves one warning instead of one for
        // each inner line.
        if (line.word == "in" && found) checkBlock(screen, line, found->children, out);
      }
  }
}

}  // namespace

void checkTexts(const Screen& screen, const Phrases& phrases, const TextMeasurer& measurer, Warnings& out) {
  std::set<std::string> checked;  // the copies of a line are the same
  forEachEntity(screen.entities, [&](const Entity& entity) {
    if (entity.kind != Kind::Text) return;
    const std::string location = locationOf(screen, entity.line);
    // Keeps the worst case of all phrases and languages, so that a text gets at most one warning
    // about its size.
    Fit worst;
    const auto measure = [&](const std::string& text, const std::string& language) {
      const Fit fit = measureFit(entity, text, measurer);
      if (fit.ratio > worst.ratio) worst = {fit.ratio, "\"" + text + "\" (" + language + ") " + fit.problem};
    };
    // Any other sample stands for what the game writes there, such as an amount.
    if (!phrases.Find(entity.sample, "english")) measure(entity.sample, "sample");
    for (auto& tag : possibleTags(entity, phrases)) {
      // The key contains the source line, the name and the tag, so a phrase is measured again for
      // another text but not for a copy.
      if (!checked.insert(location + entity.name + tag).second) continue;
      // Only a phrase missing in English is reported; other languages without it are skipped
      // below.
      if (!phrases.Find(tag, "english")) out.push_back(location + "no phrase is called \"" + tag + "\"");
      for (auto& language : phrases.GetLanguages())
        if (auto text = phrases.Find(tag, language)) measure(*text, language);
    }
    if (worst.ratio > kTolerance)
      out.push_back(location + worst.problem + " for its box of " + std::to_string(int(entity.w)) + " x " +
                    std::to_string(int(entity.h)));
  });
}

void checkTouch(const Screen& screen, Warnings& out) {
  std::vector<TouchTarget> all;
  findTouchTargets(screen, screen.entities, {}, true, all, out);
  for (size_t a = 0; a < all.size(); a++) {
    if (all[a].button->kind == Kind::Panel)
      continue;  // the background of a drawer takes the touches beside its buttons
    for (size_t b = a + 1; b < all.size(); b++) {
      const Entity &lower = *all[a].button, &upper = *all[b].button;
      // Compares addresses, because another button inside may have the same name.
      if (findEntity(lower.children, upper.name) == &upper) continue;  // a button on another button is intended
      const Area shared = all[a].area.Shared(all[b].area);
      // Both directions must exceed the limit, so a shared strip of 20 x 300 is accepted.
      if (shared.Width() > kMaxOverlap && shared.Height() > kMaxOverlap)
        out.push_back(locationOf(screen, upper.line) + "\"" + upper.name + "\" and \"" + lower.name + "\" share " +
                      shared.Size() + " of their touch areas");
    }
  }
}

void checkLists(const Screen& screen, Warnings& out) {
  forEachEntity(screen.entities, [&](const Entity& list) {
    if (!list.scroll || !list.scroll->recycling || list.children.size() < 2) return;
    const Entity* window = findEntity(screen.entities, list.scroll->window);
    // Without a window of that name the height is 0, and the list gets no warning.
    const float height = window ? window->h * list.scroll->growth : 0;
    // One row is away while it moves, so the others must cover the window. The distance of the
    // first two rows is used for all. Six rows 150 apart cover 5 * 150 = 750, which is too little
    // for a window of 700 with a growth of 1.1, since that needs 770.
    const float covered = float(list.children.size() - 1) * (list.children[1].y - list.children[0].y);
    if (height > covered)
      out.push_back(locationOf(screen, list.line) + "the window of \"" + list.name + "\" is " +
                    std::to_string(int(height)) + " high, but its rows cover only " + std::to_string(int(covered)));
  });
}

// The game searches groups and images in drawing order and continues after the last match for each binding.
void checkBindings(const Screen& screen, Warnings& out) {
  if (screen.entities.empty()) return;
  std::vector<const Entity*> nodes;
  forEachEntity(screen.entities, [&](const Entity& entity) {
    if (entity.kind == Kind::Group || entity.kind == Kind::Image) nodes.push_back(&entity);
  });
  std::map<std::string, const Entity*> bound;
  auto next = nodes.begin();
  for (auto& name : bindingsOf(screen)) {
    // A name that is not found leaves the start of the search where it was. With a text A, a group
    // B and a group A, all moved, the names come as A, B: A takes the last group, and B is then
    // searched behind it and not found.
    auto match = std::find_if(next, nodes.end(), [&](auto node) { return node->name == name; });
    if (match == nodes.end()) continue;
    bound[name] = *match;
    next = match + 1;
  }
  // Being found is not enough: it must be the entity that findEntity returns for the name. A text
  // is not among the nodes, so a track that targets one is reported.
  for (auto& sequence : screen.sequences)
    for (auto& track : sequence.tracks)
      if (!bound.count(track.target) || bound[track.target] != findEntity(screen.entities, track.target))
        out.push_back(locationOf(screen, sequence.line) + "sequence " + sequence.name + " does not find the right \"" +
                      track.target + "\": give it a unique name");
}

// Each block is headed by the name of a screen and lists what must be in it. An unknown screen
// gives a warning at its line in the required file, and the remaining blocks are still checked.
void checkNames(const std::vector<Screen>& screens, const std::string& requiredFile, Warnings& out) {
  for (auto& block : readSourceFile(requiredFile)) {
    auto screen = std::find_if(screens.begin(), screens.end(), [&](auto& one) { return one.name == block.word; });
    if (screen == screens.end())
      out.push_back(requiredFile + ":" + std::to_string(block.number) + ": no screen is called \"" + block.word + "\"");
    else
      checkBlock(*screen, block, screen->entities, out);
  }
}

}  // namespace screens
