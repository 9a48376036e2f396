/*
 * Parses the text that defines particle effects and looks up effects and sprites by name.
 * ParticleEffect::Read walks the effect blocks and hands each emitter block to
 * ParticleEmitter::Read, which passes every line to the function that the readers table holds for
 * its key. Mistakes travel up as SourceError, and ParticleEffect::Find logs them. Effects, atlas
 * texture and sprite rectangles are each loaded on first use and then kept in function statics, so
 * later changes to the files are not seen.
 */
#include "engine/particles/ParticleEffect.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Palette.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Resources.h"

namespace {

using Span = ParticleEmitter::Span;

// Turns an angle into a slope: 0 degrees gives 0 and 45 gives 1. It grows without limit towards
// 90.
float tangent(float degrees) { return std::tan(degrees * kDegrees); }

// Reads an optional argument. The default only stands in for an absent one; an argument that is
// present is read like a required one.
float number(const SourceLine& line, size_t index, float otherwise) {
  return index < line.arguments.size() ? line.Number(index, line.word) : otherwise;
}

// A single value makes a fixed range: "speed 2" gives 2 to 2, and "speed 1 3" gives 1 to 3. The
// order of the two is not checked here; ParticleEmitter::Read does that for life alone.
Span span(const SourceLine& line) {
  const float from = line.Number(0, "a number");
  return {from, number(line, 1, from)};
}

// `first` skips arguments before the vector, such as the word "box" in a shape line.
Vector3 triple(const SourceLine& line, size_t first = 0) {
  return {line.Number(first, "x"), line.Number(first + 1, "y"), line.Number(first + 2, "z")};
}

// "snow" or "F1F6FC", with an opacity after a colon: "snow:.5"
ParticleEmitter::Tint tint(const SourceLine& line, const std::string& text) {
  // Without a colon this is the length of the text, so the whole text becomes the name and the
  // opacity below is skipped. For "snow:.5" it is 4, which gives "snow" and ".5".
  const size_t colon = std::min(text.find(':'), text.size());
  const std::string name = text.substr(0, colon);
  ParticleEmitter::Tint tint;
  tint.palette = WorldLight::GetPalette().Find(name);
  // Palette names come first, so a name that is also a valid hex colour means the palette entry.
  // In that case only the opacity of tint.colour is meaningful.
  if (tint.palette < 0 && !readHexColour(name, tint.colour)) throw SourceError(line, "there is no colour " + name);
  // Has to follow the hex colour, which is read into the same tint.colour, so that the opacity
  // given here is the one that stays.
  if (colon < text.size() && !readNumber(text.substr(colon + 1), tint.colour.a))
    throw SourceError(line, "the opacity after the colon should be a number, not \"" + text.substr(colon + 1) + "\"");
  return tint;
}

void readShape(ParticleEmitter& e, const SourceLine& line) {
  const std::string& shape = line.Argument(0, "a name");
  const std::pair<const char*, ParticleEmitter::Shape> shapes[] = {
      {"point", ParticleEmitter::ePoint}, {"box", ParticleEmitter::eBox},   {"disc", ParticleEmitter::eDisc},
      {"ring", ParticleEmitter::eRing},   {"cone", ParticleEmitter::eCone}, {"view", ParticleEmitter::eView}};
  const auto found =
      std::find_if(std::begin(shapes), std::end(shapes), [&](auto& known) { return shape == known.first; });
  if (found == std::end(shapes)) throw SourceError(line, "there is no shape " + shape);
  // Each shape reads only its own arguments, which start at index 1. Fields of the other shapes
  // keep their values.
  e.shape = found->second;
  switch (e.shape) {
    case ParticleEmitter::ePoint:
      break;
    case ParticleEmitter::eBox:
      e.size3 = triple(line, 1);
      break;
    case ParticleEmitter::eDisc:
      e.radius = line.Number(1, "its radius");
      break;
    case ParticleEmitter::eRing:
      e.radius = line.Number(1, "its radius");
      // Taken as it stands, whereas a cone gives an angle that is converted: "cone 1 45" sets
      // outwards to 1.
      e.outwards = line.Number(2, "its outward aim");
      break;
    case ParticleEmitter::eCone:
      e.radius = line.Number(1, "its radius");
      e.outwards = tangent(line.Number(2, "its angle"));
      break;
    case ParticleEmitter::eView:
      e.nearest = line.Number(1, "its near end");
      e.farthest = line.Number(2, "its far end");
      break;
  }
}

// land die | rest SECONDS | EMITTER n EMITTER n ...
void readLanding(ParticleEmitter& e, const SourceLine& line) {
  const std::string& what = line.Argument(0, "die, rest or an emitter");
  // A list of emitters also makes the particle vanish, in addition to triggering them.
  e.landing = what == "rest" ? ParticleEmitter::eRests : ParticleEmitter::eVanishes;
  if (what == "rest") e.restSeconds = line.Number(1, "a duration");
  if (what == "rest" || what == "die") return;
  // Names and counts alternate, so only the last count can be left out: "land Drop 3 Ring" gives 3
  // of Drop and 1 of Ring. The names are checked in ParticleEffect::Read, when all emitters are
  // known.
  for (size_t i = 0; i < line.arguments.size(); i += 2)
    e.splashes.emplace_back(line.arguments[i], toInt(number(line, i + 1, 1)));
}

using Reader = std::function<void(ParticleEmitter&, const SourceLine&)>;

const std::map<std::string, Reader>& readers() {
  // Static, so that the readers below can use it without capturing it. Colours are appended, so a
  // repeated key extends the list instead of replacing it.
  static const auto colours = [](std::vector<ParticleEmitter::Tint>& all, const SourceLine& line) {
    for (const std::string& text : line.arguments) all.push_back(tint(line, text));
  };
  static const std::map<std::string, Reader> readers = {
      {"image",
       [](auto& e, auto& line) {
         e.image = line.Argument(0, "a name");
         // Kept at 1 or more, so that an emitter always has a frame to show.
         e.frames = std::max(1, toInt(number(line, 1, 1)));
         e.framesPerSecond = number(line, 2, 0);
       }},
      {"life", [](auto& e, auto& line) { e.life = span(line); }},
      {"max", [](auto& e, auto& line) { e.maxCount = size_t(std::clamp(line.Number(0, "a count"), 0.f, 1e4f)); }},
      {"rate",
       [](auto& e, auto& line) { e.rate = line.Number(0, "a count"), e.rateSeconds = number(line, 1, e.kNever); }},
      {"burst",
       [](auto& e, auto& line) {
         e.burst = toInt(line.Number(0, "a count")), e.burstAt = number(line, 1, 0),
         e.burstEvery = number(line, 2, e.kNever);
         // An interval of 0 or less would never move on to a later burst. An omitted one is
         // infinite and passes, which means a single burst.
         if (e.burstEvery <= 0) throw SourceError(line, "the interval of bursts should be above 0 seconds");
       }},
      {"shape", readShape},
      {"at", [](auto& e, auto& line) { e.at = triple(line); }},
      {"aim", [](auto& e, auto& line) { e.aim = triple(line), e.spread = tangent(number(line, 3, 0)); }},
      {"speed", [](auto& e, auto& line) { e.speed = span(line); }},
      {"gravity", [](auto& e, auto& line) { e.gravity = line.Number(0, "its strength"); }},
      {"drag", [](auto& e, auto& line) { e.drag = line.Number(0, "a number"); }},
      {"wind", [](auto& e, auto& line) { e.wind = line.Number(0, "a number"); }},
      {"sway", [](auto& e, auto& line) { e.sway = line.Number(0, "its speed"), e.swings = number(line, 1, 1); }},
      {"size", [](auto& e, auto& line) { e.size = span(line); }},
      {"ratio", [](auto& e, auto& line) { e.ratio = line.Number(0, "height to width"); }},
      {"grow",
       [](auto& e, auto& line) {
         // Appends like the colours do, so two "grow" lines form one longer curve.
         for (size_t i = 0; i < line.arguments.size(); i++) e.growth.push_back(line.Number(i, "a factor"));
       }},
      {"turn", [](auto& e, auto& line) { e.turn = span(line); }},
      {"spin", [](auto& e, auto& line) { e.spin = span(line); }},
      {"colour", [](auto& e, auto& line) { colours(e.colours, line); }},
      {"pick", [](auto& e, auto& line) { colours(e.colourChoices, line); }},
      {"lit", [](auto& e, auto&) { e.isLit = true; }},
      {"along", [](auto& e, auto&) { e.isAlignedToVelocity = true; }},
      {"flat", [](auto& e, auto&) { e.isFlat = true; }},
      {"stretch", [](auto& e, auto& line) { e.stretch = line.Number(0, "seconds"); }},
      {"glow", [](auto& e, auto& line) { e.glow = clamp01(line.Number(0, "0 to 1")); }},
      {"land", readLanding},
  };
  return readers;
}

}  // namespace

void ParticleEmitter::Read(const SourceLine& source) {
  name = source.Argument(0, "its name");
  // Lines apply in their order, so a repeated key overwrites the earlier value, except for keys
  // that append to a list.
  for (const SourceLine& line : source.body) {
    const auto reader = readers().find(line.word);
    if (reader == readers().end()) throw SourceError(line, "an emitter has no key \"" + line.word + "\"");
    reader->second(*this, line);
  }
  if (image.empty()) throw SourceError(source, "emitter " + name + " has no image");
  // An omitted life passes because it is 1 to 1 by default, whereas "life 3 2" is refused.
  if (life.from <= 0 || life.to < life.from)
    throw SourceError(source, "emitter " + name + " needs a life above 0, with the shorter value first");
}

// Returns the index of the first emitter with this name. For an unknown name the search stops at
// the end, which gives the emitter count.
size_t ParticleEffect::FindEmitter(const std::string& emitter) const {
  const auto found = std::find_if(emitters.begin(), emitters.end(), [&](auto& e) { return e.name == emitter; });
  return size_t(found - emitters.begin());
}

std::vector<std::shared_ptr<const ParticleEffect>> ParticleEffect::Read(const std::vector<SourceLine>& source) {
  std::vector<std::shared_ptr<const ParticleEffect>> effects;
  for (const SourceLine& block : source) {
    if (block.word != "effect") throw SourceError(block, "expected an effect, not \"" + block.word + "\"");
    const auto effect = std::make_shared<ParticleEffect>();
    effect->name = block.Argument(0, "its name");
    for (const SourceLine& line : block.body) {
      if (line.word != "emitter") throw SourceError(line, "expected an emitter, not \"" + line.word + "\"");
      // The emitter is added first and then filled in place. If Read throws, the unfinished effect
      // is dropped with it.
      effect->emitters.emplace_back().Read(line);
    }
    // Checked once all emitters of the effect are read, so that an emitter may name one that is
    // defined further down, or itself.
    for (const ParticleEmitter& emitter : effect->emitters)
      for (auto& [splash, count] : emitter.splashes)
        if (effect->FindEmitter(splash) == effect->emitters.size())
          throw SourceError(block, "there is no emitter " + splash);
    effects.push_back(effect);
  }
  return effects;
}

std::shared_ptr<const ParticleEffect> ParticleEffect::Find(const std::string& name) {
  static const auto all = [] {
    constexpr const char* kFile = "Effects/World.effects";
    std::unordered_map<std::string, std::shared_ptr<const ParticleEffect>> effects;
    try {
      if (const auto text = Resources::LoadText(kFile))
        for (auto& effect : Read(readSourceText(*text, kFile))) effects[effect->name] = effect;
      else
        logError(std::string(kFile) + " is missing");
    } catch (const SourceError& error) {
      logError(error.what());
    }
    return effects;
  }();
  const auto found = all.find(name);
  return found == all.end() ? nullptr : found->second;
}

std::shared_ptr<Texture> ParticleSprites::GetTexture() {
  // Loaded on the first call only, and the result is kept even if it is null.
  static const std::shared_ptr<Texture> texture = Resources::LoadTexture("Effects/World");
  return texture;
}

Rect ParticleSprites::Find(const std::string& image) {
  constexpr const char* kFile = "Effects/World.images";
  static const auto rectangles = [] {
    std::unordered_map<std::string, Rect> all;
    Vector2 page(1);
    const auto text = Resources::LoadText(kFile);
    for (const SourceLine& line : readSourceText(text ? *text : "", kFile)) {
      // Applies to the images after it, so it has to come first in the file. With "page 200 100",
      // an image at 50 25 of size 20 10 becomes .25 .25 .1 .1. Without a page line, the values are
      // used undivided.
      if (line.word == "page") page = {line.Number(0, "its width"), line.Number(1, "its height")};
      if (line.word == "image")
        all[line.Argument(0, "its name")] = {line.Number(1, "x") / page.x, line.Number(2, "y") / page.y,
                                             line.Number(3, "its width") / page.x,
                                             line.Number(4, "its height") / page.y};
    }
    return all;
  }();
  const auto found = rectangles.find(image);
  return found == rectangles.end() ? Rect() : found->second;
}
