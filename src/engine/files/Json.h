#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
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
class Json {
 public:
  enum Kind : uint8_t { eMissing, eNull, eBool, eInteger, eNumber, eText, eArray, eObject };
  using Member = std::pair<std::string, Json>;

  Json() = default;  // missing
  Json(std::nullptr_t) : m_kind(eNull) {}
  template <std::same_as<bool> T>  // only bool itself, so that pointers do not convert
  Json(T value) : m_kind(eBool) {
    Keep(int64_t(value));
  }
  template <std::integral T>
  requires(!std::same_as<T, bool>) Json(T value) : m_kind(eInteger) { Keep(int64_t(value)); }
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

  Kind GetKind() const { return m_kind; }
  bool IsMissing() const { return m_kind == eMissing; }
  bool IsNull() const { return m_kind == eNull; }
  bool IsText() const { return m_kind == eText; }
  bool IsArray() const { return m_kind == eArray; }
  bool IsObject() const { return m_kind == eObject; }
  bool IsNumber() const { return m_kind == eInteger || m_kind == eNumber; }

  int AsInt(int otherwise = 0) const;  // truncated towards zero and clamped to the range of int
  int64_t AsInt64(int64_t otherwise = 0) const;
  float AsFloat(float otherwise = 0) const;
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
  // The members of an object or array, for loops; empty for other kinds. Elements of an array have an empty name.
  const std::vector<Member>& Members() const;

  // Set turns any other kind of value into an object, and Add into an array. Setting an existing member keeps its
  // position.
  Json& Set(std::string_view key, Json value);
  Json& Add(Json value);
  void Remove(std::string_view key);

  // Caches the serialized text until the value changes; copies share the cache. Use it for values that are saved often
  // and seldom change, such as buildings.
  void KeepText() const;

  bool operator==(const Json& other) const;

 private:
  struct Node {
    std::vector<Member> members;
    mutable std::string text;   // a long string value, or the cache of KeepText
    mutable uint32_t next = 0;  // where the next search starts, since members are mostly read in order
    size_t Find(std::string_view key) const;
  };
  struct Builder;
  class Writer;
  Node& Own(Kind kind);  // unshares the node for writing (copy on write)
  void Append(Writer& writer, int indent) const;
  void AppendMembers(Writer& writer, int indent) const;

  // Numbers, booleans and most strings are stored inline, without an allocation.
  template <class Number>
  void Keep(Number value) {
    std::memcpy(m_value.data(), &value, sizeof value);
  }
  template <class Number>
  Number Kept() const {
    Number value;
    std::memcpy(&value, m_value.data(), sizeof value);
    return value;
  }
  std::string_view Text() const {
    return m_node ? std::string_view(m_node->text) : std::string_view(m_value.data(), m_length);
  }

  alignas(8) std::array<char, 14> m_value{};
  Kind m_kind = eMissing;
  union {
    uint8_t m_length = 0;  // of a string that is stored inline
    bool m_isSingle;       // the number came from a float
  };
  std::shared_ptr<Node> m_node;
};
