#pragma once
#include <array>
#include <atomic>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A JSON value. Objects keep the order of their members, which is part of the save format.
//
// Reading never fails: a value that is missing or of another kind gives the caller's default. Numbers, booleans and
// strings that hold a number are converted to each other.
//
// Copies are cheap, because they share their members until one of them is changed. An owner can therefore add a value
// to a document that is written several frames later, and go on changing its own copy.
//
// Two threads must not read copies of one value at the same time: each search for a member stores its position in the
// content that the copies share. Give the other thread the text, which it can parse itself.
class Json {
  enum Kind : uint8_t { eMissing, eNull, eBool, eInteger, eNumber, eText, eArray, eObject };

 public:
  struct Member;

  Json() = default;  // missing
  Json(const Json& other) : m_value(other.m_value) {
    if (HasNode()) GetNode().owners++;
  }
  Json(Json&& other) noexcept : m_value(std::exchange(other.m_value, {})) {}
  Json& operator=(Json other) noexcept { return std::swap(m_value, other.m_value), *this; }
  ~Json() {
    if (HasNode()) Release();
  }

  Json(std::nullptr_t) : m_value{.kind = eNull} {}
  template <std::same_as<bool> T>  // only bool itself, so that pointers do not convert
  Json(T value) : m_value{.kind = eBool} {
    StoreInline(int64_t(value));
  }
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Json(T value) : m_value{.kind = eInteger} {
    StoreInline(int64_t(value));
  }
  Json(float value);   // written with the fewest digits that identify the float
  Json(double value);  // NaN and infinities become 0
  Json(const char* value) : Json(std::string_view(value)) {}
  Json(const std::string& value) : Json(std::string_view(value)) {}
  Json(std::string_view value);
  static Json Array();
  static Json Object();

  // Parses a document. If it is invalid or nested too deeply, the result is missing and `error` receives the line and
  // the reason.
  static Json Parse(std::string_view text, std::string* error = nullptr);
  // Writes compact text, in which invalid UTF-8 is replaced by U+FFFD.
  std::string Write() const;
  void WriteTo(std::string& text) const;  // appends
  std::string WriteIndented() const;
  static void AppendQuoted(std::string& text, std::string_view value);  // as a string value

  bool IsMissing() const { return m_value.kind == eMissing; }
  bool IsNull() const { return m_value.kind == eNull; }
  bool IsText() const { return m_value.kind == eText; }
  bool IsArray() const { return m_value.kind == eArray; }
  bool IsObject() const { return m_value.kind == eObject; }
  bool IsNumber() const { return m_value.kind == eInteger || m_value.kind == eNumber; }

  int AsInt(int otherwise = 0) const;  // truncated towards zero and clamped to the range of int
  int64_t AsInt64(int64_t otherwise = 0) const;
  float AsFloat(float otherwise = 0) const;  // clamped to the range of float
  double AsDouble(double otherwise = 0) const;
  bool AsBool(bool otherwise = false) const;
  std::string AsText(std::string_view otherwise = {}) const;  // also converts numbers and booleans

  // A member of an object or an element of an array. It is missing for an unknown key or index.
  const Json& operator[](std::string_view key) const;
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  bool Has(std::string_view key) const { return !(*this)[key].IsMissing(); }
  size_t Size() const;
  // The members of an object or array, for loops; empty for other kinds.
  const std::vector<Member>& Members() const;

  // Set turns any other kind of value into an object, and Add into an array. Setting an existing member keeps its
  // position.
  Json& Set(std::string_view key, Json value);
  Json& Add(Json value);
  void Remove(std::string_view key);

  // Caches the serialized text until the value changes; copies share the cache. Use it for values that are saved often
  // and seldom change, such as buildings.
  void CacheText() const;

  bool operator==(const Json& other) const;

 private:
  // The content of arrays, objects and long strings, which copies of a value share.
  struct Node {
    std::vector<Member> members;
    std::string text;                 // a long string, or the cache of CacheText
    size_t next = 0;                  // where the next search starts, since members are mostly read in order
    std::atomic<uint32_t> owners{1};  // how many values share the node
    size_t Find(std::string_view name);
    size_t Search(std::string_view name) const;
  };
  struct Builder;
  class Writer;

  bool HasNode() const { return m_value.length == kInNode; }
  Node& GetNode() const { return *LoadInline<Node*>(); }
  Node& MakeNode(Kind kind);
  Node& Own(Kind kind);     // returns a node that can be changed
  void Unshare(Kind kind);  // copy on write
  void Release();

  void Append(Writer& writer, int indent) const;
  void AppendMembers(Writer& writer, int indent) const;

  template <class Content>
  void StoreInline(Content content) {
    std::memcpy(m_value.content.data(), &content, sizeof content);  // NOLINT(*-sizeof-expression): may be a pointer
  }
  template <class Content>
  Content LoadInline() const {
    Content content;
    std::memcpy(&content, m_value.content.data(), sizeof content);  // NOLINT(*-sizeof-expression): may be a pointer
    return content;
  }
  std::string_view Text() const {
    return HasNode() ? std::string_view(GetNode().text) : std::string_view(m_value.content.data(), m_value.length);
  }
  bool IsSameText(std::string_view text) const;

  // Numbers, booleans and short strings are stored here, without an allocation. A large save has tens of thousands of
  // values, and reading and writing it is faster if they fit into the CPU's cache, so a value takes only 16 bytes.
  struct Value {
    alignas(8) std::array<char, 14> content{};  // the number, the string, or a pointer to the node
    Kind kind = eMissing;
    uint8_t length = 0;  // of the string, or one of the constants below
  };
  static constexpr uint8_t kFromFloat = 1;  // the length of a number that was a float
  static constexpr uint8_t kInNode = 255;   // the length of anything that has a node
  Value m_value;
};

// The name is a Json string because that takes half the space of a std::string. Elements of an array have none.
struct Json::Member {
  Json name, value;
  bool operator==(const Member& other) const = default;
};
