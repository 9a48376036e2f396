#include "engine/files/Json.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <rapidjson/encodedstream.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>
#include <unordered_map>

#include "engine/base/Numbers.h"
#include "engine/files/Codecs.h"

namespace {

constexpr size_t kDeepest = 100;
constexpr int kCompact = -1;  // no indentation

const Json kMissing;
const std::vector<Json::Member> kNoMembers;

// What stands after the backslash for a character below 128: 0 for itself, 'u' for a number.
constexpr std::array<char, 128> kEscapes = [] {
  std::array<char, 128> escapes{};
  for (size_t i = 0; i < 32; i++) escapes[i] = 'u';
  escapes['"'] = '"', escapes['\\'] = '\\';
  escapes['\b'] = 'b', escapes['\f'] = 'f', escapes['\n'] = 'n', escapes['\r'] = 'r', escapes['\t'] = 't';
  return escapes;
}();

void appendQuoted(std::string& text, std::string_view value) {
  text += '"';
  size_t plain = 0;  // start of the stretch that can be copied as it is
  for (size_t i = 0; i < value.size();) {
    const auto c = uint8_t(value[i]);
    if (c < 128 && !kEscapes[c]) {
      i++;
      continue;
    }
    const size_t length = c < 128 ? 0 : utf8Length(value.substr(i));
    if (length) {
      i += length;
      continue;
    }
    text.append(value, plain, i - plain);
    if (c >= 128) {
      text += "\uFFFD";
    } else {
      text += '\\';
      text += kEscapes[c];
      if (kEscapes[c] == 'u') text += {'0', '0', char('0' + (c >> 4)), "0123456789abcdef"[c & 15]};
    }
    plain = ++i;
  }
  text.append(value, plain);
  text += '"';
}

}  // namespace

// ---- making ----

Json::Json(float value) : Json(double(value)) { m_isSingle = true; }

Json::Json(double value) : m_kind(eNumber) { m_number = std::isfinite(value) ? value : 0; }

Json::Json(std::string_view value) : m_kind(eText), m_node(std::make_shared<Node>()) { m_node->text = value; }

Json Json::Array() {
  Json array;
  array.m_kind = eArray;
  return array;
}

Json Json::Object() {
  Json object;
  object.m_kind = eObject;
  return object;
}

// ---- reading text ----

// Takes what the parser finds and hangs it into the innermost open object or array.
struct Json::Builder {
  struct Level {
    Json json;
    std::string key;
  };
  std::vector<Level> levels{1};  // the outermost one holds the result
  bool tooDeep = false;

  bool Place(Json value) {
    Level& level = levels.back();
    if (levels.size() == 1)
      level.json = std::move(value);
    else
      level.json.m_node->members.emplace_back(std::move(level.key), std::move(value));
    return true;
  }
  bool Open(Kind kind) {
    if (levels.size() > kDeepest) return tooDeep = true, false;
    Level& level = levels.emplace_back();
    level.json.m_kind = kind;
    level.json.m_node = std::make_shared<Node>();
    return true;
  }
  bool Close() {
    Json closed = std::move(levels.back().json);
    levels.pop_back();
    if (closed.m_kind == eObject) KeepLastOfEachName(closed.m_node->members);
    return Place(std::move(closed));
  }
  // A name that comes twice means its last value, at its first place.
  static void KeepLastOfEachName(std::vector<Member>& members) {
    std::unordered_map<std::string_view, size_t> places;
    const bool many = members.size() > 32;
    size_t kept = 0;
    for (size_t i = 0; i < members.size(); i++) {
      size_t place = 0;
      if (many)
        place = places.try_emplace(members[i].first, kept).first->second;
      else
        while (place < kept && members[place].first != members[i].first) place++;
      if (place < kept) {
        members[place].second = std::move(members[i].second);
        continue;
      }
      if (kept != i) {
        // The map's names look into the members, and a short name lies within its own.
        if (many) places.erase(members[i].first);
        members[kept] = std::move(members[i]);
        if (many) places.emplace(members[kept].first, kept);
      }
      kept++;
    }
    members.resize(kept);
  }

  bool Null() { return Place(nullptr); }
  bool Bool(bool value) { return Place(value); }
  bool Int(int value) { return Place(value); }
  bool Uint(unsigned value) { return Place(value); }
  bool Int64(int64_t value) { return Place(value); }
  bool Uint64(uint64_t value) { return value > uint64_t(INT64_MAX) ? Place(double(value)) : Place(value); }
  bool Double(double value) { return Place(value); }
  bool RawNumber(const char*, unsigned, bool) { return false; }
  bool String(const char* text, unsigned length, bool) { return Place(std::string_view(text, length)); }
  bool Key(const char* text, unsigned length, bool) { return levels.back().key.assign(text, length), true; }
  bool StartObject() { return Open(eObject); }
  bool EndObject(unsigned) { return Close(); }
  bool StartArray() { return Open(eArray); }
  bool EndArray(unsigned) { return Close(); }
};

Json Json::Parse(std::string_view text, std::string* error) {
  rapidjson::MemoryStream bytes(text.data(), text.size());
  rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> stream(bytes);  // passes a byte-order mark
  rapidjson::Reader reader;
  Builder builder;
  const auto result =
      reader.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseFullPrecisionFlag>(stream, builder);
  if (!result) {
    if (error) {
      const size_t line =
          1 + size_t(std::count(text.begin(), text.begin() + long(std::min(result.Offset(), text.size())), '\n'));
      *error = "line " + std::to_string(line) + ": " +
               (builder.tooDeep ? "nested too deeply" : rapidjson::GetParseError_En(result.Code()));
    }
    return {};
  }
  if (error) error->clear();
  return std::move(builder.levels.front().json);
}

// ---- writing text ----

std::string Json::Write() const {
  std::string text;
  Append(text, kCompact);
  return text;
}

void Json::WriteTo(std::string& text) const { Append(text, kCompact); }

std::string Json::WriteIndented() const {
  std::string text;
  Append(text, 0);
  return text;
}

void Json::Append(std::string& text, int indent) const {
  switch (m_kind) {
    case eMissing:
    case eNull:
      text += "null";
      return;
    case eBool:
      text += m_integer ? "true" : "false";
      return;
    case eInteger:
      appendNumber(text, m_integer);
      return;
    case eNumber:
      m_isSingle ? appendNumber(text, float(m_number)) : appendNumber(text, m_number);
      return;
    case eText:
      appendQuoted(text, m_node->text);
      return;
    case eArray:
    case eObject:
      break;
  }
  const bool isObject = m_kind == eObject;
  if (!Size()) {
    text += isObject ? "{}" : "[]";
    return;
  }
  const bool compact = indent == kCompact;
  if (compact && !m_node->written.empty()) {
    text += m_node->written;
    return;
  }
  const int inner = compact ? kCompact : indent + 2;
  char separator = isObject ? '{' : '[';
  for (const auto& [name, value] : m_node->members) {
    text += separator;
    separator = ',';
    if (!compact) text.append(1, '\n').append(size_t(inner), ' ');
    if (isObject) {
      appendQuoted(text, name);
      text += compact ? ":" : ": ";
    }
    value.Append(text, inner);
  }
  if (!compact) text.append(1, '\n').append(size_t(indent), ' ');
  text += isObject ? '}' : ']';
}

void Json::KeepText() const {
  if (m_node && m_kind != eText && m_node->written.empty()) m_node->written = Write();
}

// ---- values ----

int Json::AsInt(int otherwise) const { return int(std::clamp<int64_t>(AsInt64(otherwise), INT32_MIN, INT32_MAX)); }

int64_t Json::AsInt64(int64_t otherwise) const {
  if (m_kind == eBool || m_kind == eInteger) return m_integer;
  if (m_kind == eText) {
    int64_t whole = 0;
    if (readNumber(m_node->text, whole)) return whole;
  }
  double value = 0;
  if (m_kind == eNumber)
    value = m_number;
  else if (m_kind != eText || !readNumber(m_node->text, value))
    return otherwise;
  constexpr double most = 9223372036854774784.0;  // the largest double that still fits
  return int64_t(std::clamp(value, -most, most));
}

float Json::AsFloat(float otherwise) const { return float(AsDouble(double(otherwise))); }

double Json::AsDouble(double otherwise) const {
  if (m_kind == eBool || m_kind == eInteger) return double(m_integer);
  if (m_kind == eNumber) return m_number;
  double value = 0;
  return m_kind == eText && readNumber(m_node->text, value) ? value : otherwise;
}

bool Json::AsBool(bool otherwise) const {
  if (m_kind == eText) {
    const std::string& text = m_node->text;
    if (text == "true" || text == "True") return true;
    if (text == "false" || text == "False") return false;
  }
  return AsDouble(otherwise) != 0;
}

std::string Json::AsText(std::string_view otherwise) const {
  if (m_kind == eText) return m_node->text;
  if (m_kind != eBool && !IsNumber()) return std::string(otherwise);
  return Write();
}

// ---- members ----

size_t Json::Node::Find(std::string_view key) const {
  for (size_t i = next; i < members.size(); i++)
    if (members[i].first == key) return next = i + 1, i;
  for (size_t i = 0, end = std::min(next, members.size()); i < end; i++)
    if (members[i].first == key) return next = i + 1, i;
  return members.size();
}

const Json& Json::operator[](std::string_view key) const {
  if (m_kind != eObject || !m_node) return kMissing;
  const size_t place = m_node->Find(key);
  return place < m_node->members.size() ? m_node->members[place].second : kMissing;
}

const Json& Json::operator[](size_t index) const { return index < Size() ? m_node->members[index].second : kMissing; }

size_t Json::Size() const { return Members().size(); }

const std::vector<Json::Member>& Json::Members() const { return m_node ? m_node->members : kNoMembers; }

Json::Node& Json::Own(Kind kind) {
  if (m_kind != kind) {
    m_kind = kind;
    m_node = std::make_shared<Node>();
  } else if (!m_node) {
    m_node = std::make_shared<Node>();
  } else if (m_node.use_count() > 1) {
    auto own = std::make_shared<Node>();
    own->members = m_node->members;
    m_node = std::move(own);
  }
  m_node->written.clear();
  return *m_node;
}

Json& Json::Set(std::string_view key, Json value) {
  Node& node = Own(eObject);
  const size_t place = node.Find(key);
  if (place < node.members.size())
    node.members[place].second = std::move(value);
  else
    node.members.emplace_back(key, std::move(value));
  return *this;
}

Json& Json::Add(Json value) {
  Own(eArray).members.emplace_back(std::string(), std::move(value));
  return *this;
}

void Json::Remove(std::string_view key) {
  if (!Has(key)) return;
  Node& node = Own(eObject);
  node.members.erase(node.members.begin() + long(node.Find(key)));
}

bool Json::operator==(const Json& other) const {
  if (IsNumber() && other.IsNumber()) {
    if (m_kind == eInteger && other.m_kind == eInteger) return m_integer == other.m_integer;
    if (m_isSingle != other.m_isSingle) return float(AsDouble()) == float(other.AsDouble());
    return AsDouble() == other.AsDouble();
  }
  if (m_kind != other.m_kind) return false;
  if (m_kind == eBool) return m_integer == other.m_integer;
  if (m_kind == eText) return m_node->text == other.m_node->text;
  return m_node == other.m_node || Members() == other.Members();
}
