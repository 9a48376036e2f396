/*
 * Compares finished screens with what players and the game need, and adds a line of text to the
 * findings for each problem. The checks for texts, touch areas, lists, motion and names do not
 * depend on each other and leave the screens unchanged. Positions are relative to the surrounding
 * group, so the touch check hands a Place down the tree to get canvas coordinates. Mistakes in the
 * file of required names can throw a SourceError instead of becoming findings.
 */
#include "Checks.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

#include "Phrases.h"
#include "SceneFile.h"
#include "Scope.h"
#include "Typesetter.h"
#include "engine/base/SourceLines.h"

namespace screens {
namespace {

// Smallest touch area that passes, in canvas units.
constexpr float kTouchWidth = 144, kTouchHeight = 132;
constexpr float kNarrowest = .6f;   // share of their width at which letters can still be read
constexpr float kOverlap = 24;      // that a thumb forgives
constexpr float kHalfWidth = 1365;  // of a 16:9 screen
constexpr float kSlack = 1.04f;     // of a line's width or height that nobody notices

std::string at(const Screen& screen, int line) { return screen.file + ":" + std::to_string(line) + ": "; }

// Visits a parent before its children and siblings in their order. checkMotion relies on this to
// see nodes as the game does.
void each(const std::vector<Entity>& entities, const std::function<void(const Entity&)>& visit) {
  for (auto& entity : entities) visit(entity), each(entity.children, visit);
}

// ---- texts

// Every phrase that may stand in a text.
Words wordings(const Entity& entity, const Phrases& phrases) {
  Words tags;
  if (!entity.words.empty()) {
    // Words that begin with an apostrophe are no phrase tag and are not looked up.
    if (entity.words[0] != '\'') tags.push_back(entity.words);
  } else if (phrases.Find(entity.sample, "english")) {
    tags.push_back(entity.sample);
  }
  if (entity.holds.empty()) return tags;
  for (auto& pattern : split(entity.holds, ',')) {
    Words found = phrases.Matching(pattern);
    // A pattern without a match stays in the list as a tag, so that checkTexts reports it as a
    // missing phrase.
    if (found.empty()) found.push_back(pattern);
    tags.insert(tags.end(), found.begin(), found.end());
  }
  return tags;
}

// How much too large words are for their box: 1 just fits.
struct Misfit {
  float excess = 0;
  std::string what;
};

Misfit measure(const Entity& entity, const std::string& words, const Typesetter& type) {
  // The huge width keeps the words from wrapping, so this is their full width as a share of the
  // box.
  const float whole = type.Set(words, entity.font, entity.size, 1e6f).widest / entity.w;
  // Squeezing is fine down to kNarrowest: words 500 wide in a box of 250 are squeezed to 50 % and
  // give an excess of 2 * .6 = 1.2.
  if (entity.fit) return {whole * kNarrowest, "is squeezed to " + std::to_string(int(100 / whole)) + " % of its width"};
  const Typesetter::Block set = type.Set(words, entity.font, entity.size, entity.w);
  // Each line but the last takes a full line step and the last one .9 of the font size. One line
  // of size 40 is 36 high, which gives 1.2 in a box of 30.
  const float high = entity.size * (Typesetter::kLineStep * float(set.lines - 1) + .9f) / entity.h;
  // A broken word may still fit in height, so the width counts here as well.
  if (set.brokenWord) return {std::max(high, whole), "has a word too long"};
  return {high, "takes " + std::to_string(set.lines) + " lines"};
}

// ---- touches

struct Area {
  // Starts inside out, so that the first Add yields just the added area.
  float left = 1e6f, top = 1e6f, right = -1e6f, bottom = -1e6f;
  float Width() const { return right - left; }
  float Height() const { return bottom - top; }
  void Add(Area a) {
    *this = {std::min(left, a.left), std::min(top, a.top), std::max(right, a.right), std::max(bottom, a.bottom)};
  }
  // Areas that do not meet give a negative width or height, which checkTouch drops by comparing
  // with kOverlap.
  Area Shared(Area a) const {
    return {std::max(left, a.left), std::max(top, a.top), std::min(right, a.right), std::min(bottom, a.bottom)};
  }
  std::string Size() const { return std::to_string(int(Width())) + " x " + std::to_string(int(Height())); }
};

// Where the middle of a group stands on the canvas, and how large its units are there.
struct Place {
  float x = 0, y = 0, sx = 1, sy = 1;
  Place Inside(const Entity& entity) const {
    // A name with "Left:" or "Right:" puts the entity at that edge of the screen and its own x is
    // ignored. Otherwise a group at x 100 with scale .5 puts a child with x 40 at 120.
    const bool left = entity.name.find("Left:") != entity.name.npos;
    const bool right = entity.name.find("Right:") != entity.name.npos;
    // A mirrored entity has a negative scale; its absolute value keeps widths and heights
    // positive.
    return {left    ? -kHalfWidth
            : right ? kHalfWidth
                    : x + entity.x * sx,
            y + entity.y * sy, sx * std::abs(entity.sx), sy * std::abs(entity.sy)};
  }
};

// What an entity covers: its own box, or for a group all that is in it. Texts do not count, they change.
Area extent(const Entity& entity, Place above) {
  const Place p = above.Inside(entity);
  if (entity.kind != Kind::Group) {
    // The position is the middle of the box, so half the size goes to each side.
    const float w = entity.w * p.sx / 2, h = entity.h * p.sy / 2;
    return {p.x - w, p.y - h, p.x + w, p.y + h};
  }
  Area all;
  for (auto& child : entity.children)
    if (child.kind != Kind::Text) all.Add(extent(child, p));
  return all;
}

// The pointer leads into the screen's own entities, and checkTouch compares such addresses, so the
// entities must not be copied or moved in between.
struct Touch {
  const Entity* button;
  Area area;
};

// The area that presses a button; nothing, and a finding, when its hit box is not what the author thinks.
std::optional<Area> touchArea(const Screen& screen, const Entity& entity, Place above, Findings& out) {
  const std::string& touch = entity.button->touch;
  // Without a named hit box, all that the button covers can be touched.
  if (touch.empty()) return extent(entity, above);
  const Entity* piece = findEntity(entity.children, touch);
  if (!piece) {
    out.push_back(at(screen, entity.line) + "nothing in \"" + entity.name + "\" is called \"" + touch + "\"");
    return std::nullopt;
  }
  // A direct child of that name is taken as the one that is meant. If findEntity meets another one
  // first, the button gets a finding and no area. Without such a child, a deeper match is
  // accepted.
  auto own = std::find_if(entity.children.begin(), entity.children.end(), [&](auto& c) { return c.name == touch; });
  if (own != entity.children.end() && &*own != piece) {
    out.push_back(at(screen, entity.line) + "the game takes another \"" + touch + "\" for the hit box of \"" +
                  entity.name + "\": put the right one first");
    return std::nullopt;
  }
  return extent(*piece, above.Inside(entity));
}

void findTouches(const Screen& screen, const std::vector<Entity>& entities, Place above, bool seen,
                 std::vector<Touch>& touches, Findings& out) {
  for (auto& entity : entities) {
    // Being hidden passes down to the children. Hidden buttons are still checked for size, but
    // they stay out of the list in which overlaps are sought.
    const bool visible = seen && !entity.hidden;
    // Buttons with a row class are left out of both touch checks, but their children are still
    // searched.
    if (entity.button && entity.button->rowClass.empty())
      if (auto area = touchArea(screen, entity, above, out)) {
        if (area->Width() < kTouchWidth || area->Height() < kTouchHeight)
          out.push_back(at(screen, entity.line) + "\"" + entity.name + "\" can be touched on " + area->Size() +
                        " only; a thumb needs " + Area{0, 0, kTouchWidth, kTouchHeight}.Size());
        // Added before the children are visited, so the list is in drawing order and checkTouch
        // can take the later of two buttons for the upper one.
        if (visible) touches.push_back({&entity, *area});
      }
    findTouches(screen, entity.children, above.Inside(entity), visible, touches, out);
  }
}

// ---- names

const std::map<std::string, Kind> kKinds{
    {"group", Kind::Group}, {"image", Kind::Image}, {"panel", Kind::Panel}, {"text", Kind::Text}};

// Replaces only the first "#": "Row#" with 3 gives "Row3".
std::string replaceNumber(std::string name, int number) {
  auto mark = name.find('#');
  return mark == name.npos ? name : name.replace(mark, 1, std::to_string(number));
}

// Looks up each required name among the given entities, and for an "in" line goes on with the
// children of the entity found. "any" accepts every kind; "group", "image", "panel" and "text"
// insist on theirs.
void checkBlock(const Screen& screen, const SourceLine& block, const std::vector<Entity>& entities, Findings& out) {
  for (auto& line : block.body) {
    auto kind = kKinds.find(line.word);
    if (kind == kKinds.end() && line.word != "any" && line.word != "in" && line.word != "sequence")
      throw SourceError(line, "\"" + line.word + "\" is none of any group image panel text sequence in");
    auto missing = [&](const std::string& what, const std::string& name) {
      out.push_back(at(screen, entities.empty() ? 1 : entities[0].line) + "the game looks for " + what + "\"" + name +
                    "\"" + (block.word == "in" ? " in every " + block.arguments[0] : ""));
    };
    // With "rep" as 3 and "from" as 2, the names get the numbers 2, 3 and 4.
    const int count = std::stoi(line.Get("rep", "1")), first = std::stoi(line.Get("from", "0"));
    for (int i = first; i < first + count; i++)
      for (auto& argument : line.arguments) {
        const std::string name = replaceNumber(argument, i);
        if (line.word == "sequence") {
          // Sequences belong to the screen, so even inside an "in" block they are sought there and
          // not below the entity.
          auto& all = screen.sequences;
          if (std::none_of(all.begin(), all.end(), [&](auto& s) { return s.name == name; }))
            missing("the sequence ", name);
          continue;
        }
        auto found = findEntity(entities, name);
        if (!found || (kind != kKinds.end() && found->kind != kind->second))
          missing(kind == kKinds.end() ? "" : "the " + line.word + " ", name);
        // A missing entity is reported once, without further findings for the names expected
        // inside it.
        if (line.word == "in" && found) checkBlock(screen, line, found->children, out);
      }
  }
}

}  // namespace

// Measures each possible phrase in every language that has it, but reports only the worst misfit
// of a text, so a tight box gives one finding instead of one per language.
void checkTexts(const Screen& screen, const Phrases& phrases, const Typesetter& type, Findings& out) {
  std::set<std::string> seen;  // copies of a line need one look only
  each(screen.entities, [&](const Entity& entity) {
    if (entity.kind != Kind::Text) return;
    const std::string where = at(screen, entity.line);
    Misfit worst;
    for (auto& tag : wordings(entity, phrases)) {
      if (!seen.insert(where + entity.name + tag).second) continue;
      // The lookup goes on after this finding, since the phrase may exist in other languages and
      // is measured there.
      if (!phrases.Find(tag, "english")) out.push_back(where + "no phrase is called \"" + tag + "\"");
      for (auto& language : phrases.GetLanguages())
        if (auto words = phrases.Find(tag, language)) {
          const Misfit found = measure(entity, *words, type);
          if (found.excess > worst.excess)
            worst = {found.excess, "\"" + *words + "\" (" + language + ") " + found.what};
        }
    }
    // The slack lets an excess of up to 1.04 pass.
    if (worst.excess > kSlack)
      out.push_back(where + worst.what + " for its box of " + std::to_string(int(entity.w)) + " x " +
                    std::to_string(int(entity.h)));
  });
}

void checkTouch(const Screen& screen, Findings& out) {
  std::vector<Touch> all;
  // Starts with the default Place, which is the middle of the canvas at scale 1.
  findTouches(screen, screen.entities, {}, true, all, out);
  for (size_t a = 0; a < all.size(); a++) {
    if (all[a].button->kind == Kind::Panel) continue;  // the ground of a drawer catches what misses
    for (size_t b = a + 1; b < all.size(); b++) {
      const Entity &lower = *all[a].button, &upper = *all[b].button;
      // The address is compared, not just the name, so that only a button that really lies inside
      // the other one is excused.
      if (findEntity(lower.children, upper.name) == &upper) continue;  // a button on a button is meant
      const Area shared = all[a].area.Shared(all[b].area);
      // Both directions must exceed the limit: a strip of 200 x 20 passes, 30 x 30 is reported.
      if (shared.Width() > kOverlap && shared.Height() > kOverlap)
        out.push_back(at(screen, upper.line) + "\"" + upper.name + "\" and \"" + lower.name + "\" share " +
                      shared.Size() + " of their touch areas");
    }
  }
}

void checkLists(const Screen& screen, Findings& out) {
  each(screen.entities, [&](const Entity& list) {
    // The distance between rows is taken from the first two, so a list needs at least two of them.
    if (!list.scroll || !list.scroll->recycling || list.children.size() < 2) return;
    const Entity* window = findEntity(screen.entities, list.scroll->window);
    const float height = window ? window->h * list.scroll->growth : 0;
    // One row does not count as cover: 7 rows at a distance of 100 cover 600, enough for a window
    // of 500 with a growth of 1.2.
    const float covered = float(list.children.size() - 1) * (list.children[1].y - list.children[0].y);
    if (height > covered)
      out.push_back(at(screen, list.line) + "the window of \"" + list.name + "\" is " + std::to_string(int(height)) +
                    " high, but its rows cover only " + std::to_string(int(covered)));
  });
}

// The game walks once through groups and images in drawing order and looks for each binding after the last match.
void checkMotion(const Screen& screen, Findings& out) {
  // Without entities the sequences are meant for other screens, and there is nothing here to
  // compare them with.
  if (screen.entities.empty()) return;
  std::vector<const Entity*> nodes;
  each(screen.entities, [&](const Entity& entity) {
    if (entity.kind == Kind::Group || entity.kind == Kind::Image) nodes.push_back(&entity);
  });
  std::map<std::string, const Entity*> bound;
  auto next = nodes.begin();
  for (auto& name : bindingsOf(screen)) {
    auto match = std::find_if(next, nodes.end(), [&](auto node) { return node->name == name; });
    // A binding without a match leaves the search position where it was, so the following ones are
    // not affected.
    if (match == nodes.end()) continue;
    bound[name] = *match;
    // The search never goes back: with nodes A, B, C and bindings B, A, the second one is sought
    // from C on and stays unbound.
    next = match + 1;
  }
  // A track must be bound to the entity that findEntity returns for its name, because
  // SequenceBuilder takes the rest pose from that one. Any other node would be moved from a pose
  // that is not its own.
  for (auto& sequence : screen.sequences)
    for (auto& track : sequence.tracks)
      if (!bound.count(track.target) || bound[track.target] != findEntity(screen.entities, track.target))
        out.push_back(at(screen, sequence.line) + "sequence " + sequence.name + " does not find the right \"" +
                      track.target + "\": give it a name of its own");
}

// Each top-level line of the required file names a screen and its body lists what must be in it.
// An unknown screen becomes a finding, and the remaining blocks are still checked.
void checkNames(const std::vector<Screen>& screens, const std::string& requiredFile, Findings& out) {
  for (auto& block : readSourceFile(requiredFile)) {
    auto screen = std::find_if(screens.begin(), screens.end(), [&](auto& one) { return one.name == block.word; });
    if (screen == screens.end())
      out.push_back(requiredFile + ":" + std::to_string(block.number) + ": no screen is called \"" + block.word + "\"");
    else
      checkBlock(*screen, block, screen->entities, out);
  }
}

}  // namespace screens
