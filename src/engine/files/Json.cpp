#include "engine/files/Json.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <memory>
#include <rapidjson/encodedstream.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>
#include <unordered_map>

#include "engine/base/Numbers.h"
#include "engine/files/Codecs.h"

using namespace std::literals;

namespace {

constexpr size_t kMaxJsonDepth = 100;
constexpr int kCompact = -1;  // no indentation

const Json kMissing{};
const std::vector<Json::Member> kNoMembers;

// Eight characters of a string, which are checked and escaped together.
using Block = uint64_t;
constexpr Block kOnes = 0x0101010101010101, kHighBits = kOnes << 7;

// Sets the highest bit of each byte that equals `c`. All bytes must be ASCII.
constexpr Block findInBlock(Block block, char c) { return (kHighBits - (block ^ kOnes * uint8_t(c))) & kHighBits; }

// Copies a block and inserts a backslash before each quote and backslash. Returns the new end, or null when a character
// is not ASCII or is a control character. Saves contain a whole document as one string, full of quotes, and this is
// more than twice as fast as a loop over its characters.
char* escapeBlock(char* to, const char* text) {
  Block block;
  std::memcpy(&block, text, sizeof block);
  if ((block | (block - ' ' * kOnes)) & kHighBits) return nullptr;
  std::memcpy(to, &block, sizeof block);
  for (Block found = findInBlock(block, '"') | findInBlock(block, '\\'); found; found &= found - 1) {
    const int index = std::countr_zero(found) / 8;
    to[index] = '\\';
    const Block rest = block >> (8 * index);
    std::memcpy(++to + index, &rest, sizeof rest);
  }
  return to + sizeof block;
}

constexpr bool isPlain(char c) { return c >= ' ' && uint8_t(c) < 128 && c != '"' && c != '\\'; }

}  // namespace

// ---- output buffer ----

// Reserves space once per token and then writes unchecked into a reused buffer, since allocation would dominate the
// cost of a large save. Each thread can have only one writer at a time.
class Json::Writer {
 public:
  std::string_view GetText() const { return {s_buffer.data(), size_t(m_to - s_buffer.data())}; }

  // The following writes must not exceed this size in total.
  void Reserve(size_t size) {
    if (size_t(m_end - m_to) < size) Grow(size);
  }
  void Put(char c) { *m_to++ = c; }
  void Put(std::string_view text) { m_to = std::copy(text.begin(), text.end(), m_to); }
  template <class Number>
  void PutNumber(Number value) {
    m_to = writeNumber(m_to, value);
  }

  void AddText(std::string_view text) {
    Reserve(text.size());
    Put(text);
  }
  void AddQuoted(std::string_view text);
  void AddName(std::string_view name) {
    // Most names in saves have only one letter, which needs no loop.
    if (name.size() == 1 && isPlain(name[0])) {
      const char quoted[] = {'"', name[0], '"', ':'};
      return AddText({quoted, sizeof quoted});
    }
    AddQuoted(name);
    Put(':');
  }
  void AddLine(int indent) {
    Reserve(size_t(indent) + 1);
    Put('\n');
    for (int i = 0; i < indent; i++) Put(' ');
  }

 private:
  size_t AddSpecial(std::string_view text);
  void Grow(size_t size) {
    const size_t used = GetText().size();
    s_buffer.resize(std::max(s_buffer.size() * 2, used + size));
    m_to = s_buffer.data() + used;
    m_end = s_buffer.data() + s_buffer.size();
  }
  static thread_local std::vector<char> s_buffer;
  char *m_to = s_buffer.data(), *m_end = s_buffer.data() + s_buffer.size();
};
thread_local std::vector<char> Json::Writer::s_buffer(4096);

// Also reserves space for some punctuation after the string.
void Json::Writer::AddQuoted(std::string_view text) {
  constexpr size_t kPunctuation = 16;
  Reserve(2 * text.size() + kPunctuation);
  Put('"');
  while (!text.empty()) {
    size_t done = 0;
    char* to = m_to;  // the compiler would reload the member after each character
    for (char* next; done + sizeof(Block) <= text.size() && (next = escapeBlock(to, &text[done])); to = next)
      done += sizeof(Block);
    while (done < text.size() && isPlain(text[done])) *to++ = text[done++];
    m_to = to;
    text.remove_prefix(done);
    if (text.empty()) break;
    text.remove_prefix(AddSpecial(text));
    Reserve(2 * text.size() + kPunctuation);
  }
  Put('"');
}

// Validates a character beyond ASCII, or escapes any other. Returns how many bytes it consumed.
size_t Json::Writer::AddSpecial(std::string_view text) {
  Reserve(6);  // \u0000
  const auto c = uint8_t(text[0]);
  if (c >= 128) {
    const size_t length = utf8Length(text);
    Put(length ? text.substr(0, length) : "\uFFFD"sv);
    return std::max<size_t>(length, 1);
  }
  constexpr std::string_view kShort = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
  if (const size_t index = kShort.find(char(c)); index != kShort.npos) {
    Put('\\');
    Put(kLetters[index]);
  } else {
    Put("\\u00"sv);
    Put(char('0' + (c >> 4)));
    Put("0123456789abcdef"[c & 15]);
  }
  return 1;
}

// ---- making ----

Json::Json(float value) : Json(double(value)) { m_value.length = kFromFloat; }

Json::Json(double value) : m_value{.kind = eNumber} { StoreInline(std::isfinite(value) ? value : 0); }

Json::Json(std::string_view value) : m_value{.kind = eText} {
  if (value.size() <= m_value.content.size()) {
    std::copy(value.begin(), value.end(), m_value.content.begin());
    m_value.length = uint8_t(value.size());
  } else {
    MakeNode(eText).text = value;
  }
}

Json Json::Array() {
  Json array;
  array.m_value.kind = eArray;
  return array;
}

Json Json::Object() {
  Json object;
  object.m_value.kind = eObject;
  return object;
}

// ---- nodes ----

Json::Node& Json::MakeNode(Kind kind) {
  StoreInline(std::make_unique<Node>().release());
  m_value.kind = kind;
  m_value.length = kInNode;
  return GetNode();
}

void Json::Release() {
  if (--GetNode().owners == 0) std::unique_ptr<Node>(&GetNode()).reset();
}

inline Json::Node& Json::Own(Kind kind) {
  if (m_value.kind != kind || !HasNode() || GetNode().owners > 1) Unshare(kind);
  GetNode().text.clear();
  return GetNode();
}

void Json::Unshare(Kind kind) {
  Json own;
  own.MakeNode(kind);
  if (m_value.kind == kind) own.GetNode().members = Members();
  *this = std::move(own);
}

// ---- reading text ----

// Receives the parser's events; each handler returns false to stop the parser. Members collect in one list until their
// object or array closes, which then allocates exactly what it needs.
struct Json::Builder {
  struct Level {
    Kind kind;
    size_t first;  // the index in `waiting` of its first member
    Json name;     // its name in the object that contains it
  };
  std::vector<Level> levels;
  std::vector<Member> waiting;
  Json name;  // the name of the next member
  bool tooDeep = false;

  bool Place(Json value) {
    waiting.push_back({std::move(name), std::move(value)});
    return true;
  }
  bool Open(Kind kind) {
    tooDeep = levels.size() == kMaxJsonDepth;
    if (!tooDeep) levels.push_back({kind, waiting.size(), std::move(name)});
    return !tooDeep;
  }
  bool Close() {
    Level level = std::move(levels.back());
    levels.pop_back();
    const auto first = waiting.begin() + ptrdiff_t(level.first);
    Json closed = level.kind == eObject ? Object() : Array();
    if (first != waiting.end()) {
      std::vector<Member>& members = closed.MakeNode(level.kind).members;
      members.assign(std::make_move_iterator(first), std::make_move_iterator(waiting.end()));
      if (level.kind == eObject) RemoveDuplicates(members);
      waiting.erase(first, waiting.end());
    }
    name = std::move(level.name);
    return Place(std::move(closed));
  }
  // A duplicate name keeps its last value at its first position.
  static void RemoveDuplicates(std::vector<Member>& members) {
    std::unordered_map<std::string_view, size_t> indices;
    const bool many = members.size() > 32;  // a shorter list is searched faster than the map is filled
    size_t kept = 0;
    for (size_t i = 0; i < members.size(); i++) {
      size_t index = 0;
      if (many)
        index = indices.try_emplace(members[i].name.Text(), kept).first->second;
      else
        while (index < kept && members[index].name != members[i].name) index++;
      if (index < kept) {
        members[index].value = std::move(members[i].value);
        continue;
      }
      if (kept != i) {
        // The map's keys are views into the members, and a short name is stored inside its member.
        if (many) indices.erase(members[i].name.Text());
        members[kept] = std::move(members[i]);
        if (many) indices.emplace(members[kept].name.Text(), kept);
      }
      kept++;
    }
    members.resize(kept);
  }

  bool Null() { return Place(nullptr); }
  bool Bool(bool value) { return Place(value); }
  // Numbers arrive as text, because the parser's own conversion has undefined behaviour for some of them. A number that
  // is out of range reads as 0.
  bool RawNumber(const char* text, unsigned length, bool) {
    const std::string_view digits(text, length);
    int64_t whole = 0;
    if (readNumber(digits, whole)) return Place(whole);
    double number = 0;
    readNumber(digits, number);
    return Place(number);
  }
  // The parser needs these functions to compile, but calls RawNumber instead.
  bool Int(int) { return false; }
  bool Uint(unsigned) { return false; }
  bool Int64(int64_t) { return false; }
  bool Uint64(uint64_t) { return false; }
  bool Double(double) { return false; }
  bool String(const char* text, unsigned length, bool) { return Place(std::string_view(text, length)); }
  bool Key(const char* text, unsigned length, bool) {
    name = std::string_view(text, length);
    return true;
  }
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
  constexpr unsigned kFlags = rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag;
  const auto result = reader.Parse<kFlags>(stream, builder);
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
  return std::move(builder.waiting.front().value);
}

// ---- writing text ----

std::string Json::Write() const {
  std::string text;
  WriteTo(text);
  return text;
}

void Json::WriteTo(std::string& text) const {
  Writer writer;
  Append(writer, kCompact);
  text += writer.GetText();
}

std::string Json::WriteIndented() const {
  Writer writer;
  Append(writer, 0);
  return std::string(writer.GetText());
}

void Json::AppendQuoted(std::string& text, std::string_view value) {
  Writer writer;
  writer.AddQuoted(value);
  text += writer.GetText();
}

void Json::Append(Writer& writer, int indent) const {
  writer.Reserve(kLongestNumber);
  switch (m_value.kind) {
    case eMissing:
    case eNull:
      return writer.Put("null"sv);
    case eBool:
      return LoadInline<int64_t>() ? writer.Put("true"sv) : writer.Put("false"sv);
    case eInteger:
      return writer.PutNumber(LoadInline<int64_t>());
    case eNumber:
      return m_value.length == kFromFloat ? writer.PutNumber(float(LoadInline<double>()))
                                          : writer.PutNumber(LoadInline<double>());
    case eText:
      return writer.AddQuoted(Text());
    case eArray:
    case eObject:
      if (Members().empty()) return writer.Put(m_value.kind == eObject ? "{}"sv : "[]"sv);
      if (indent == kCompact && !GetNode().text.empty()) return writer.AddText(GetNode().text);
      return AppendMembers(writer, indent);
  }
}

void Json::AppendMembers(Writer& writer, int indent) const {
  const bool isObject = m_value.kind == eObject, isCompact = indent == kCompact;
  const int inner = isCompact ? kCompact : indent + 2;
  char sign = isObject ? '{' : '[';
  for (const auto& [name, value] : GetNode().members) {
    writer.Reserve(1);
    writer.Put(std::exchange(sign, ','));
    if (!isCompact) writer.AddLine(inner);
    if (isObject) {
      writer.AddName(name.Text());
      if (!isCompact) writer.AddText(" ");
    }
    value.Append(writer, inner);
  }
  if (!isCompact) writer.AddLine(indent);
  writer.Reserve(1);
  writer.Put(isObject ? '}' : ']');
}

void Json::CacheText() const {
  if (HasNode() && m_value.kind != eText && GetNode().text.empty()) GetNode().text = Write();
}

// ---- values ----

int Json::AsInt(int otherwise) const { return int(std::clamp<int64_t>(AsInt64(otherwise), INT32_MIN, INT32_MAX)); }

int64_t Json::AsInt64(int64_t otherwise) const {
  if (m_value.kind == eBool || m_value.kind == eInteger) return LoadInline<int64_t>();
  if (m_value.kind == eText) {
    int64_t whole = 0;
    if (readNumber(Text(), whole)) return whole;
  }
  double value = 0;
  if (m_value.kind == eNumber)
    value = LoadInline<double>();
  else if (m_value.kind != eText || !readNumber(Text(), value))
    return otherwise;
  constexpr double most = 9223372036854774784.0;  // the largest double that still fits
  return int64_t(std::clamp(value, -most, most));
}

float Json::AsFloat(float otherwise) const {
  constexpr double most = std::numeric_limits<float>::max();
  return float(std::clamp(AsDouble(double(otherwise)), -most, most));
}

double Json::AsDouble(double otherwise) const {
  if (m_value.kind == eBool || m_value.kind == eInteger) return double(LoadInline<int64_t>());
  if (m_value.kind == eNumber) return LoadInline<double>();
  double value = 0;
  return m_value.kind == eText && readNumber(Text(), value) ? value : otherwise;
}

bool Json::AsBool(bool otherwise) const {
  if (m_value.kind == eText) {
    const std::string_view text = Text();
    if (text == "true" || text == "True") return true;
    if (text == "false" || text == "False") return false;
  }
  return AsDouble(otherwise) != 0;
}

std::string Json::AsText(std::string_view otherwise) const {
  if (m_value.kind == eText) return std::string(Text());
  if (m_value.kind != eBool && !IsNumber()) return std::string(otherwise);
  return Write();
}

// ---- members ----

inline bool Json::IsSameText(std::string_view text) const {
  const std::string_view own = Text();
  // Most names in saves have only one letter, for which a function call to compare them would be slow.
  return own.size() == text.size() && (own.size() == 1 ? own[0] == text[0] : own == text);
}

inline size_t Json::Node::Find(std::string_view name) {
  if (next >= members.size() || !members[next].name.IsSameText(name)) next = Search(name);
  return next++;
}

size_t Json::Node::Search(std::string_view name) const {
  const auto isIt = [name](const Member& member) { return member.name.IsSameText(name); };
  return size_t(std::ranges::find_if(members, isIt) - members.begin());
}

const Json& Json::operator[](std::string_view key) const {
  if (m_value.kind != eObject || !HasNode()) return kMissing;
  const size_t index = GetNode().Find(key);
  return index < Size() ? Members()[index].value : kMissing;
}

const Json& Json::operator[](size_t index) const { return index < Size() ? Members()[index].value : kMissing; }

size_t Json::Size() const { return Members().size(); }

const std::vector<Json::Member>& Json::Members() const { return HasNode() ? GetNode().members : kNoMembers; }

Json& Json::Set(std::string_view key, Json value) {
  Node& node = Own(eObject);
  const size_t index = node.Find(key);
  if (index < node.members.size())
    node.members[index].value = std::move(value);
  else
    node.members.push_back({key, std::move(value)});
  return *this;
}

Json& Json::Add(Json value) {
  Own(eArray).members.push_back({Json(), std::move(value)});
  return *this;
}

void Json::Remove(std::string_view key) {
  if (!Has(key)) return;
  Node& node = Own(eObject);
  node.members.erase(node.members.begin() + long(node.Find(key)));
}

bool Json::operator==(const Json& other) const {
  if (IsNumber() && other.IsNumber()) {
    if (m_value.kind == eInteger && other.m_value.kind == eInteger)
      return LoadInline<int64_t>() == other.LoadInline<int64_t>();
    if (m_value.length != other.m_value.length) return float(AsDouble()) == float(other.AsDouble());
    return AsDouble() == other.AsDouble();
  }
  if (m_value.kind != other.m_value.kind) return false;
  if (m_value.kind == eBool) return LoadInline<int64_t>() == other.LoadInline<int64_t>();
  if (m_value.kind == eText) return Text() == other.Text();
  return &Members() == &other.Members() || Members() == other.Members();
}
