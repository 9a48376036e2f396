#include "engine/objects/ComponentTypes.h"

#include <map>

#include "engine/base/Numbers.h"
#include "engine/base/Palette.h"
#include "engine/base/Text.h"

static std::map<std::string, ComponentTypes::Type, std::less<>>& types() {
  static std::map<std::string, ComponentTypes::Type, std::less<>> types;
  return types;
}

void ComponentTypes::Add(const std::string& name, Type type) { types().insert_or_assign(name, std::move(type)); }

const ComponentTypes::Type* ComponentTypes::Find(std::string_view name) {
  const auto found = types().find(name);
  return found != types().end() ? &found->second : nullptr;
}

// ---- fields ----

template <class Number>
static void readNumberField(std::string_view value, const SourceLine& line, Number& field) {
  if (!readNumber(value, field)) throw SourceError(line, "expected a number, not \"" + std::string(value) + "\"");
}

// Reads numbers that are separated by commas, and returns their count.
static size_t readParts(const std::string& value, const SourceLine& line, float* parts, size_t minCount,
                        size_t maxCount) {
  const std::vector<std::string_view> texts = split(value, ',');
  if (texts.size() > maxCount) throw SourceError(line, "too many numbers in \"" + value + "\"");
  if (texts.size() < minCount) throw SourceError(line, "too few numbers in \"" + value + "\"");
  for (size_t i = 0; i < texts.size(); i++) readNumberField(texts[i], line, parts[i]);
  return texts.size();
}

void readField(const std::string& value, const SourceLine& line, int& field) { readNumberField(value, line, field); }
void readField(const std::string& value, const SourceLine& line, float& field) { readNumberField(value, line, field); }
void readField(const std::string& value, const SourceLine&, std::string& field) { field = value; }

void readField(const std::string& value, const SourceLine& line, bool& field) {
  if (value != "0" && value != "1") throw SourceError(line, "expected 0 or 1, not \"" + value + "\"");
  field = value == "1";
}

void readField(const std::string& value, const SourceLine& line, Vector2& field) {
  float parts[2];
  field = readParts(value, line, parts, 1, 2) == 1 ? Vector2(parts[0]) : Vector2(parts[0], parts[1]);
}

void readField(const std::string& value, const SourceLine& line, Vector3& field) {
  float parts[3];
  const size_t count = readParts(value, line, parts, 1, 3);
  if (count == 2) throw SourceError(line, "expected one number or three, not \"" + value + "\"");
  field = count == 1 ? Vector3(parts[0]) : Vector3(parts[0], parts[1], parts[2]);
}

void readField(const std::string& value, const SourceLine& line, Colour& field) {
  if (value.starts_with('#')) {
    if (!readHexColour(value, field)) throw SourceError(line, "expected a colour, not \"" + value + "\"");
    return;
  }
  float parts[4] = {1, 1, 1, 1};
  readParts(value, line, parts, 3, 4);
  field = {parts[0], parts[1], parts[2], parts[3]};
}
