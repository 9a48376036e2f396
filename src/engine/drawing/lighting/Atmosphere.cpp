#include "engine/drawing/lighting/Atmosphere.h"

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Palette.h"
#include "engine/base/Seasons.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Resources.h"

namespace {

constexpr const char* kFile = "World.moods";

Vector3 readThree(const SourceLine& line, size_t first) {
  return {line.Number(first, "red"), line.Number(first + 1, "green"), line.Number(first + 2, "blue")};
}

// Reads each named key of a line into its field.
void readKeys(const SourceLine& line, const std::vector<std::pair<std::string_view, float*>>& fields) {
  for (auto& [key, value] : line.keys) {
    const auto field = std::ranges::find(fields, key, &std::pair<std::string_view, float*>::first);
    if (field == fields.end()) throw SourceError(line, "unknown key " + key);
    if (!readNumber(value, *field->second)) throw SourceError(line, key + " is not a number");
  }
}

void readLine(const SourceLine& line, Atmosphere& mood) {
  if (line.word == "season") {
    const auto season = std::find(kSeasonNames.begin(), kSeasonNames.end(), line.Argument(0, "the season"));
    if (season == kSeasonNames.end()) throw SourceError(line, "unknown season " + line.arguments[0]);
    mood.season = int(season - kSeasonNames.begin());
  } else if (line.word == "sun") {
    mood.sunYaw = line.Number(0, "yaw");
    mood.sunHeight = line.Number(1, "height");
    mood.sun = readThree(line, 2);
  } else if (line.word == "sky") {
    mood.sky = readThree(line, 0);
  } else if (line.word == "ground") {
    mood.ground = readThree(line, 0);
  } else if (line.word == "haze") {
    mood.haze = readThree(line, 0);
    mood.hazeStart = line.Number(3, "start");
    mood.hazeRange = std::max(line.Number(4, "range"), 1.f);
    mood.maxHaze = line.Number(5, "strength");
  } else if (line.word == "air") {
    readKeys(line, {{"wind", &mood.wind}, {"snow", &mood.snow}, {"wet", &mood.wet}, {"night", &mood.night}});
  } else if (line.word == "grading") {
    readKeys(line, {{"exposure", &mood.exposure},
                    {"saturation", &mood.saturation},
                    {"contrast", &mood.contrast},
                    {"vignette", &mood.vignette},
                    {"glow", &mood.glow}});
  } else if (line.word == "sea") {
    for (size_t i = 0; i < 4; i++) {
      Colour colour;
      if (!readHexColour(line.Argument(i, "a colour"), colour))
        throw SourceError(line, line.arguments[i] + " is not a colour");
      mood.sea[i] = {colour.r, colour.g, colour.b};
    }
    readKeys(line, {{"waves", &mood.waves}, {"crests", &mood.crests}, {"glints", &mood.glints}});
  } else {
    throw SourceError(line, "unknown word " + line.word);
  }
}

std::vector<std::pair<std::string, Atmosphere>> readMoods() {
  std::vector<std::pair<std::string, Atmosphere>> moods;
  const std::optional<std::string> text = Resources::LoadText(kFile);
  if (!text) logError(std::string(kFile) + " is missing");
  for (const SourceLine& line : readSourceText(text.value_or(""), kFile)) {
    if (line.word != "mood") throw SourceError(line, "unknown word " + line.word);
    Atmosphere& mood = moods.emplace_back(line.Argument(0, "the mood's name"), Atmosphere()).second;
    for (const SourceLine& inner : line.body) readLine(inner, mood);
  }
  if (moods.empty()) moods.emplace_back();
  return moods;
}

}  // namespace

Vector3 Atmosphere::GetSunDirection() const {
  const float yaw = sunYaw * kDegrees, height = sunHeight * kDegrees;
  return {std::sin(yaw) * std::cos(height), std::sin(height), std::cos(yaw) * std::cos(height)};
}

const Atmosphere& Atmosphere::Find(const std::string& name) {
  static const auto moods = readMoods();
  for (auto& mood : moods)
    if (mood.first == name) return mood.second;
  logError("there is no mood " + name);
  return moods[0].second;
}

Atmosphere Atmosphere::Mix(const Atmosphere& from, const Atmosphere& to, float fraction) {
  Atmosphere mixed = from;
  const auto mix = [&](auto Atmosphere::* field) { mixed.*field = lerp(from.*field, to.*field, fraction); };
  for (const auto light : {&Atmosphere::sun, &Atmosphere::sky, &Atmosphere::ground, &Atmosphere::haze}) mix(light);
  for (const auto number :
       {&Atmosphere::hazeStart, &Atmosphere::hazeRange, &Atmosphere::maxHaze, &Atmosphere::wind, &Atmosphere::snow,
        &Atmosphere::wet, &Atmosphere::night, &Atmosphere::exposure, &Atmosphere::saturation, &Atmosphere::contrast,
        &Atmosphere::vignette, &Atmosphere::glow, &Atmosphere::waves, &Atmosphere::crests, &Atmosphere::glints})
    mix(number);
  for (int i = 0; i < 4; i++) mixed.sea[i] = lerp(from.sea[i], to.sea[i], fraction);
  return mixed;
}
